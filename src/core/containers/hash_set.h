#pragma once

#include <unordered_set>

#include "core/compare.h"

namespace TorqEngine {
inline namespace datastructure {

// Distinct values in no order that anybody may see.
template <class T>
using HashSet = std::unordered_set<T, Hash<T>, Equal<T>>;

}  // namespace datastructure
}  // namespace TorqEngine
