#pragma once

#include "observable/map/immutable_map.h"

namespace TorqEngine {
inline namespace observable {

// The keys of a base map, each with the base's value and those that other maps hold for it folded together, such as
// the income of a currency times its multipliers.
template <class K, class V>
class ElementAggregateMap final : public ImmutableMap<K, V>, private Follower<K, V> {
public:
    ElementAggregateMap(Function<V, V, V> aggregateFn, Ref<Map<K, V>> baseMap, std::vector<Ref<Map<K, V>>> others)
        : aggregateFn_(std::move(aggregateFn)), baseMap_(std::move(baseMap)), others_(std::move(others)) {
        for (const auto& [key, value] : *baseMap_) this->entries_.add(key, calculate(key));
        registrations_ += this->follow(*baseMap_, this);
        for (const auto& other : others_) registrations_ += this->follow(*other, this);
    }

private:
    V calculate(const K& key) const {
        V result = baseMap_->at(key);
        for (const auto& other : others_)
            if (const V* value = other->tryGetValue(key)) result = aggregateFn_(result, *value);
        return result;
    }
    // Whichever map has changed: the key is the base's or nobody's.
    void recalculate(const K& key) {
        if (baseMap_->containsKey(key))
            this->put(key, calculate(key));
        else if (this->containsKey(key))
            this->drop(key);
    }

    void handleAdded(const K& key, const V&) override { recalculate(key); }
    void handleRemoved(const K& key, const V&) override { recalculate(key); }
    void handleUpdated(const K& key, const V&, const V&) override { recalculate(key); }

    Function<V, V, V> aggregateFn_;
    Ref<Map<K, V>> baseMap_;
    std::vector<Ref<Map<K, V>>> others_;
    RegistrationGroup registrations_;
};

}  // namespace observable
}  // namespace TorqEngine
