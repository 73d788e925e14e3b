#pragma once

#include "observable/follower.h"
#include "observable/map/keyed_set.h"

namespace TorqEngine {
inline namespace observable {

// The values of a map, or of a sequence, under keys that are read from the values themselves. The source's own keys or
// positions play no part. Two different values with the same key are an error, and the first one stays.
template <class SourceKey, class K, class V>
class ReIndexedMap final : public KeyedSet<K, V>, private Follower<SourceKey, V> {
public:
    ReIndexedMap(const Ref<Map<SourceKey, V>>& source, Function<V, K> indexFn) : KeyedSet<K, V>(std::move(indexFn)) {
        for (const auto& [key, value] : *source) come(value);
        registration_ = this->follow(*source, this);
    }
    ReIndexedMap(const Ref<Seq<V>>& source, Function<V, K> indexFn) requires std::same_as<SourceKey, int>
        : KeyedSet<K, V>(std::move(indexFn)) {
        for (const V& value : *source) come(value);
        registration_ = this->follow(*source, this);
    }

private:
    bool holds(const K& key, const V& value) const {
        const V* there = this->tryGetValue(key);
        return there && equals(*there, value);
    }
    void come(const V& value) {
        const K key = this->keyOf(value);
        if (holds(key, value))
            ++again_[key];
        else
            this->add(value);
    }
    void leave(const V& value) {
        const K key = this->keyOf(value);
        if (!holds(key, value)) return;  // it was refused
        int* more = again_.find(key);
        if (!more) return this->remove(value);
        if (--*more == 0) again_.remove(key);
    }

    void handleAdded(const SourceKey&, const V& newValue) override { come(newValue); }
    void handleRemoved(const SourceKey&, const V& oldValue) override { leave(oldValue); }
    void handleUpdated(const SourceKey&, const V& newValue, const V& oldValue) override {
        const K key = this->keyOf(newValue);
        if (same(key, this->keyOf(oldValue))) {
            if (!holds(key, newValue))
                again_.remove(key);
            else if (!equals(newValue, oldValue))
                ++again_[key];
            return this->upsert(newValue);
        }
        Failures failures;
        failures.attempt([&] { leave(oldValue); });
        failures.attempt([&] { come(newValue); });
        failures.rethrow();
    }

    OrderedMap<K, int> again_;  // how often more than once the source holds a value
    Ref<Registration> registration_;
};

template <class K, class V>
using IndexedSeqImpl = ReIndexedMap<int, K, V>;

}  // namespace observable
}  // namespace TorqEngine
