#pragma once

#include "observable/map/immutable_map.h"

namespace TorqEngine {
inline namespace observable {

// For each key the smallest value that any of several maps holds for it.
template <class K, class V>
class MinValueMap final : public ImmutableMap<K, V>, private Follower<K, V> {
public:
    explicit MinValueMap(std::vector<Ref<Map<K, V>>> maps) : maps_(std::move(maps)) {
        for (const auto& map : maps_) {
            for (const auto& [key, value] : *map)
                if (isSmallest(key, value)) this->entries_.set(key, value);
            registrations_ += this->follow(*map, this);
        }
    }

private:
    bool isSmallest(const K& key, const V& value) const {
        const V* held = this->tryGetValue(key);
        return !held || compare(value, *held) < 0;
    }
    // Asks all maps. Of equal values it is the first map's.
    const V* search(const K& key) const {
        const V* smallest = nullptr;
        for (const auto& map : maps_) {
            const V* value = map->tryGetValue(key);
            if (value && (!smallest || compare(*value, *smallest) < 0)) smallest = value;
        }
        return smallest;
    }

    // A map may have lost the key without having told of it yet.
    void searchAnew(const K& key) {
        if (const V* next = search(key))
            this->put(key, V(*next));
        else
            this->drop(key);
    }

    void handleAdded(const K& key, const V& newValue) override {
        if (isSmallest(key, newValue)) this->put(key, newValue);
    }
    void handleRemoved(const K& key, const V& oldValue) override {
        const V* held = this->tryGetValue(key);
        if (held && compare(oldValue, *held) <= 0) searchAnew(key);
    }
    void handleUpdated(const K& key, const V& newValue, const V& oldValue) override {
        const V* held = this->tryGetValue(key);
        const bool wasSmallest = held && compare(oldValue, *held) <= 0;
        if (wasSmallest && compare(newValue, oldValue) > 0)
            searchAnew(key);
        else if (wasSmallest || isSmallest(key, newValue))
            this->put(key, newValue);
    }

    std::vector<Ref<Map<K, V>>> maps_;
    RegistrationGroup registrations_;
};

}  // namespace observable
}  // namespace TorqEngine
