#pragma once

#include <map>

#include "core/compare.h"

namespace TorqEngine {
inline namespace datastructure {

struct Less {
    template <class T>
    bool operator()(const T& a, const T& b) const {
        return compare(a, b) < 0;
    }
};

// A dictionary walked in the order of its keys.
template <class K, class V>
using SortedMap = std::map<K, V, Less>;

}  // namespace datastructure
}  // namespace TorqEngine
