/*
 * Derives a live flag from a live number by mapping it.
 */
#include "observable/seq/operators.h"

namespace TorqEngine {
inline namespace observable {

Ref<SingleSeq<bool>> Observable::isZero(const Ref<SingleSeq<int>>& number, bool expected) {
    // With `expected` false, 5 gives true and 0 gives false.
    return map(number, [expected](int value) { return (value == 0) == expected; });
}

}  // namespace observable
}  // namespace TorqEngine
