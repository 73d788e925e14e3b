#pragma once

#include "core/callback.h"
#include "core/ordered_map.h"

namespace TorqEngine {
inline namespace datastructure {

// A function that is asked only once for each key.
template <class K, class V>
class MethodCache {
public:
    explicit MethodCache(Function<K, V> fn) : fn_(std::move(fn)) {}

    const V& operator[](const K& key) {
        if (const V* known = cache_.find(key)) return *known;
        V value = fn_(key);
        cache_.set(key, std::move(value));
        return cache_.at(key);
    }

private:
    Function<K, V> fn_;
    OrderedMap<K, V> cache_;
};

}  // namespace datastructure
}  // namespace TorqEngine
