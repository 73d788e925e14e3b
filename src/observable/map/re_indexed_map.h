#pragma once

#include "core/callback.h"
#include "observable/follower.h"
#include "observable/map/stored_map.h"

namespace TorqEngine {
inline namespace observable {

// The values of a map, or of a sequence, under keys that are read from the values themselves. The source's own keys or
// positions play no part. Two values with the same key are an error, and the first one stays.
template <class SourceKey, class K, class V>
class ReIndexedMap final : public StoredMap<K, V>, private Follower<SourceKey, V> {
public:
    ReIndexedMap(const Ref<Map<SourceKey, V>>& source, Function<V, K> indexFn) : indexFn_(std::move(indexFn)) {
        for (const auto& [key, value] : *source) this->entries_.add(indexFn_(value), value);
        registration_ = this->follow(*source, this);
    }
    ReIndexedMap(const Ref<Seq<V>>& source, Function<V, K> indexFn) requires std::same_as<SourceKey, int>
        : indexFn_(std::move(indexFn)) {
        for (const V& value : *source) this->entries_.add(indexFn_(value), value);
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const SourceKey&, const V& newValue) override { this->add(indexFn_(newValue), newValue); }
    void handleRemoved(const SourceKey&, const V& oldValue) override { this->remove(indexFn_(oldValue)); }
    void handleUpdated(const SourceKey&, const V& newValue, const V& oldValue) override {
        const K key = indexFn_(newValue);
        const K oldKey = indexFn_(oldValue);
        if (same(key, oldKey)) return this->update(key, newValue);
        this->at(oldKey);  // fails before anything has changed
        Failures failures;
        failures.attempt([&] { this->remove(oldKey); });
        failures.attempt([&] { this->add(key, newValue); });
        failures.rethrow();
    }

    Function<V, K> indexFn_;
    Ref<Registration> registration_;
};

template <class K, class V>
using IndexedSeqImpl = ReIndexedMap<int, K, V>;

}  // namespace observable
}  // namespace TorqEngine
