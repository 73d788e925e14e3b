#pragma once

#include "observable/map/immutable_map.h"

namespace TorqEngine {
inline namespace observable {

// For each key the values of several maps, folded together. A value that leaves is taken out of the fold again; the
// key stays.
template <class K, class V>
class CombinedMap final : public ImmutableMap<K, V>, private Follower<K, V> {
public:
    using Fold = Function<K, V, V, V>;  // key, folded value, one map's value

    CombinedMap(Fold combineFn, Fold splitFn, const Ref<Map<K, V>>& baseMap, const std::vector<Ref<Map<K, V>>>& maps)
        : combineFn_(std::move(combineFn)), splitFn_(std::move(splitFn)) {
        take(*baseMap);
        for (const auto& map : maps) take(*map);
    }

private:
    void take(const Map<K, V>& map) {
        for (const auto& [key, value] : map) this->entries_.set(key, joined(key, value));
        registrations_ += this->follow(map, this);
    }
    V joined(const K& key, const V& value) const {
        const V* there = this->tryGetValue(key);
        return there ? combineFn_(key, *there, value) : value;
    }

    void handleAdded(const K& key, const V& newValue) override { this->put(key, joined(key, newValue)); }
    void handleRemoved(const K& key, const V& oldValue) override {
        this->put(key, splitFn_(key, this->at(key), oldValue));
    }
    void handleUpdated(const K& key, const V& newValue, const V& oldValue) override {
        this->put(key, combineFn_(key, splitFn_(key, this->at(key), oldValue), newValue));
    }

    Fold combineFn_;
    Fold splitFn_;
    RegistrationGroup registrations_;
};

}  // namespace observable
}  // namespace TorqEngine
