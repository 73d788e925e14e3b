#pragma once

#include "core/containers/sorted_map.h"
#include "core/errors.h"
#include "core/text.h"

namespace TorqEngine {
inline namespace datastructure {

// A table that answers for keys it does not hold: with the nearest one below, or with the nearest one above.
template <class K, class V>
class ApproximateLookupTable {
public:
    explicit ApproximateLookupTable(bool isFloor) : isFloor_(isFloor) {}

    bool tryGetKeyApproximately(const K& approximateKey, K& key) const {
        const auto at = find(approximateKey);
        key = at == dict_.end() ? K{} : at->first;
        return at != dict_.end();
    }
    // An empty value when no key is near.
    V operator[](const K& approximateKey) const {
        const auto at = find(approximateKey);
        return at == dict_.end() ? V{} : at->second;
    }
    void add(const K& key, V value) {
        if (!dict_.try_emplace(key, std::move(value)).second)
            throw ArgumentError("An item with the same key has already been added. Key: " + toText(key));
    }
    void upsert(const K& key, V value) { dict_.insert_or_assign(key, std::move(value)); }
    void remove(const K& key) { dict_.erase(key); }

private:
    auto find(const K& key) const {
        if (!isFloor_) return dict_.lower_bound(key);
        const auto above = dict_.upper_bound(key);
        return above == dict_.begin() ? dict_.end() : std::prev(above);
    }

    bool isFloor_;
    SortedMap<K, V> dict_;
};

}  // namespace datastructure
}  // namespace TorqEngine
