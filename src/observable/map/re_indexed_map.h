#pragma once

#include "observable/follower.h"
#include "observable/map/keyed_set.h"

namespace TorqEngine {
inline namespace observable {

// The values of a map, or of a sequence, under keys that are read from the values themselves. The source's own keys or
// positions play no part. Two values with the same key are an error, and the first one stays.
template <class SourceKey, class K, class V>
class ReIndexedMap final : public KeyedSet<K, V>, private Follower<SourceKey, V> {
public:
    ReIndexedMap(const Ref<Map<SourceKey, V>>& source, Function<V, K> indexFn) : KeyedSet<K, V>(std::move(indexFn)) {
        for (const auto& [key, value] : *source) this->add(value);
        registration_ = this->follow(*source, this);
    }
    ReIndexedMap(const Ref<Seq<V>>& source, Function<V, K> indexFn) requires std::same_as<SourceKey, int>
        : KeyedSet<K, V>(*source, std::move(indexFn)) {
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const SourceKey&, const V& newValue) override { this->add(newValue); }
    void handleRemoved(const SourceKey&, const V& oldValue) override { this->remove(oldValue); }
    void handleUpdated(const SourceKey&, const V& newValue, const V& oldValue) override {
        this->replace(oldValue, newValue);
    }

    Ref<Registration> registration_;
};

template <class K, class V>
using IndexedSeqImpl = ReIndexedMap<int, K, V>;

}  // namespace observable
}  // namespace TorqEngine
