#pragma once

#include "core/callback.h"
#include "observable/map/stored_map.h"

namespace TorqEngine {
inline namespace observable {

// Sequences by key, such as the dragons of each tier. A key keeps one sequence for life, also while the map does not
// show it: a screen can follow the sequence of a key that has no element yet.
template <class K, class V>
class Group : public StoredMap<K, Ref<Seq<V>>> {
public:
    // The key's sequence. It is made when somebody asks for it the first time.
    const Ref<Seq<V>>& at(const K& key) const override {
        const Ref<Seq<V>>* made = sequences_.find(key);
        return made ? *made : const_cast<Group*>(this)->newGroup(key);
    }

    // The same keys, each with what `transform` makes of its sequence. It is called once for each key.
    template <class Transform>
    auto mapValue(Transform transform);

protected:
    virtual const Ref<Seq<V>>& newGroup(const K& key) = 0;

    OrderedMap<K, Ref<Seq<V>>> sequences_;  // all that were ever made
};

// What `Group::mapValue` returns.
template <class K, class V, class V2>
class ValueMappedGroup final : public Group<K, V2> {
public:
    ValueMappedGroup(Ref<Group<K, V>> source, Function<Ref<Seq<V>>, Ref<Seq<V2>>> transform)
        : source_(std::move(source)), transform_(std::move(transform)) {
        for (const auto& [key, sequence] : *source_) this->entries_.add(key, mapped(key, sequence));
        added_ = source_->onAdded().register_(
            [this](const K& key, const Ref<Seq<V>>& sequence) { this->add(key, mapped(key, sequence)); });
        removed_ = source_->onRemoved().register_([this](const K& key, const Ref<Seq<V>>&) {
            if (this->containsKey(key)) this->remove(key);  // unless `transform` failed
        });
    }

protected:
    const Ref<Seq<V2>>& newGroup(const K& key) override { return mapped(key, source_->at(key)); }

private:
    const Ref<Seq<V2>>& mapped(const K& key, const Ref<Seq<V>>& sequence) {
        const Ref<Seq<V2>>* made = this->sequences_.find(key);
        return made ? *made : this->sequences_.add(key, transform_(sequence));
    }

    Ref<Group<K, V>> source_;
    Function<Ref<Seq<V>>, Ref<Seq<V2>>> transform_;
    Ref<Registration> added_;
    Ref<Registration> removed_;
};

template <class K, class V>
template <class Transform>
auto Group<K, V>::mapValue(Transform transform) {
    using V2 = ElementOf<std::invoke_result_t<Transform, const Ref<Seq<V>>&>>;
    return Ref<Group<K, V2>>(make<ValueMappedGroup<K, V, V2>>(refTo(this), std::move(transform)));
}

}  // namespace observable
}  // namespace TorqEngine
