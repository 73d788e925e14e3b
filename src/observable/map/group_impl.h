#pragma once

#include "observable/map/group.h"
#include "observable/seq/filtered_seq.h"
#include "observable/seq/told_seq.h"

namespace TorqEngine {
inline namespace observable {

// The elements of a sequence, grouped by a key that is read from each of them. Every group is a live view of the
// sequence.
template <class K, class V>
class GroupImpl : public Group<K, V> {
protected:
    enum class WhenEmpty { stay, leave };

    GroupImpl(const Ref<Seq<V>>& source, Function<V, K> selector, WhenEmpty whenEmpty)
        : source_(make<ToldSeq<V>>(source)), selector_(std::move(selector)), whenEmpty_(whenEmpty) {
        for (const V& value : *source_) {
            const K key = selector_(value);
            if (!this->sequences_.contains(key)) this->entries_.add(key, newSequence(key));
        }
        const auto ensureGroup = [this](int, const V& newValue, const auto&...) { this->at(selector_(newValue)); };
        added_ = source->onAdded().register_(ensureGroup);
        updated_ = source->onUpdated().register_(ensureGroup);
    }

    const Ref<Seq<V>>& newGroup(const K& key) override {
        const Ref<Seq<V>>& sequence = newSequence(key);
        if (whenEmpty_ == WhenEmpty::stay || sequence->count() > 0) this->add(key, sequence);
        return sequence;
    }

private:
    const Ref<Seq<V>>& newSequence(const K& key) {
        const auto isOfKey = [selector = selector_, key](const V& value) { return same(selector(value), key); };
        const Ref<Seq<V>>& sequence = this->sequences_.add(key, make<FilteredSeq<V>>(source_, isOfKey));
        if (whenEmpty_ == WhenEmpty::leave) watch(key, *sequence);
        return sequence;
    }
    // Waits until a group with elements runs empty, or an empty one gets its first.
    void watch(const K& key, const Seq<V>& sequence) {
        auto& event = sequence.count() > 0 ? sequence.onRemoved() : sequence.onAdded();
        watches_.set(key, event.register_([this, key, &sequence](int, const V&) { showOrHide(key, sequence); }));
    }
    void showOrHide(K key, const Seq<V>& sequence) {
        const bool filled = sequence.count() > 0;
        if (filled == this->containsKey(key)) return;
        watch(key, sequence);
        filled ? this->add(key, this->sequences_.at(key)) : this->remove(key);
    }

    // It has told of a new element before the element's group is made: nobody can follow what is just telling.
    Ref<Seq<V>> source_;
    Function<V, K> selector_;
    WhenEmpty whenEmpty_;
    OrderedMap<K, Ref<Registration>> watches_;
    Ref<Registration> added_;
    Ref<Registration> updated_;
};

// Keeps every group that was ever there.
template <class K, class V>
class PersistentGroup final : public GroupImpl<K, V> {
public:
    PersistentGroup(const Ref<Seq<V>>& source, Function<V, K> selector)
        : GroupImpl<K, V>(source, std::move(selector), GroupImpl<K, V>::WhenEmpty::stay) {}
};

// Shows only the groups that have elements. A group that has run empty comes back with its next element.
template <class K, class V>
class NonPersistentGroup final : public GroupImpl<K, V> {
public:
    NonPersistentGroup(const Ref<Seq<V>>& source, Function<V, K> selector)
        : GroupImpl<K, V>(source, std::move(selector), GroupImpl<K, V>::WhenEmpty::leave) {}
};

}  // namespace observable
}  // namespace TorqEngine
