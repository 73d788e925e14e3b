/*
 * Writes the small keys as bracketed text with type and member names, as in "[IntPair: value1=3,
 * value2=5]"; texts go in without quotes or escapes.
 */
#include "core/pair.h"

namespace TorqEngine {
inline namespace datastructure {

std::string IntPair::toString() const {
    return "[IntPair: value1=" + std::to_string(value1) + ", value2=" + std::to_string(value2) + "]";
}

std::string StringIntPair::toString() const {
    return "[StringIntPair: key=" + key + ", value=" + std::to_string(value) + "]";
}

std::string StringPair::toString() const { return "[StringPair: key=" + key + ", value=" + value + "]"; }

}  // namespace datastructure
}  // namespace TorqEngine
