#pragma once

#include <optional>

#include "observable/map/mutable_map.h"
#include "observable/seq/concated_seq.h"
#include "observable/turns.h"

namespace TorqEngine {
inline namespace observable {

// A child map and what its parent holds for the keys that the child lacks. A key that passes from one to the other is
// an update. Both maps may be views of one, and tell of a change in any order: what this one has told so far decides
// how it tells the next change.
template <class K, class V>
class MapWithFallback final : public MapMutation<K, V> {
public:
    MapWithFallback(Ref<Map<K, V>> child, Ref<Map<K, V>> parent)
        : child_(std::move(child)), parent_(std::move(parent)) {
        for (const auto& [key, value] : *child_) own_->add(key, value);
        for (const auto& [key, value] : *parent_)
            if (!child_->containsKey(key)) inherited_->add(key, value);
        const auto refresh = [this](const K& key, const V&) { this->refresh(key); };
        childRegistration_ = BulkChangeExtension::register_(
            *child_, refresh, refresh, [this](const K& key, const V&, const V&) { this->refresh(key); });
        const auto refreshInherited = [this](const K& key, const V&) {
            if (!child_->containsKey(key)) this->refresh(key);
        };
        parentRegistration_ = BulkChangeExtension::register_(
            *parent_, refreshInherited, refreshInherited,
            [refreshInherited](const K& key, const V& value, const V&) { refreshInherited(key, value); });
    }

    const V* tryGetValue(const K& key) const override {
        const V* own = own_->tryGetValue(key);
        return own ? own : inherited_->tryGetValue(key);
    }
    int count() const override { return own_->count() + inherited_->count(); }
    MapWalk<K, V> begin() const override { return chained(own_->begin(), inherited_->begin()); }

protected:
    Ref<Object> entryList(EntryPart part, MakeEntryList<K, V>) override {
        if (part != EntryPart::values) throwListNotSupported();
        if (!values_)
            values_ = std::make_unique<ConcatedSeq<V>>(std::vector<Ref<Seq<V>>>{own_->values(), inherited_->values()});
        return partOf(this->shared_from_this(), values_.get());
    }

private:
    using Entry = std::optional<V>;
    static Entry find(const Map<K, V>& map, const K& key) {
        const V* value = map.tryGetValue(key);
        return value ? Entry(*value) : std::nullopt;
    }
    static void store(MutableMap<K, V>& map, const K& key, const Entry& value) {
        if (value)
            map.upsert(key, *value);
        else if (map.containsKey(key))
            map.remove(key);
    }

    // What a listener changes meanwhile waits for its turn.
    void refresh(const K& key) {
        const auto pin = this->weak_from_this().lock();  // a listener may let go of the map
        const auto step = [this, key] { tell(key); };
        turns_.running() ? turns_.wait(step) : turns_.run(step);
    }

    void tell(const K& key) {
        const Entry old = find(*this, key), own = find(*child_, key), inherited = own ? Entry() : find(*parent_, key);
        Failures failures;  // a listener of `values` that throws keeps nobody from hearing of the change
        failures.attempt([&] { store(*own_, key, own); });
        failures.attempt([&] { store(*inherited_, key, inherited); });
        failures.attempt([&] {
            if (const Entry& now = own ? own : inherited; now && old)
                this->events.onUpdate(key, *now, *old);
            else if (now)
                this->events.onAdd(key, *now);
            else if (old)
                this->events.onRemove(key, *old);
        });
        failures.rethrow();
    }

    Ref<Map<K, V>> child_, parent_;
    // What has been told.
    Ref<MutableMap<K, V>> own_ = make<MutableMap<K, V>>(), inherited_ = make<MutableMap<K, V>>();
    std::unique_ptr<ConcatedSeq<V>> values_;
    Turns turns_;
    Ref<Registration> childRegistration_, parentRegistration_;
};

}  // namespace observable
}  // namespace TorqEngine
