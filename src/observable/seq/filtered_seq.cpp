#include "observable/seq/filtered_seq.h"

namespace TorqEngine::detail {

// In parts whose sum fits one byte: so the compiler adds many flags at a time.
#ifndef __clang__  // it does so by itself
[[gnu::optimize("O3")]]
#endif
int countPassed(const unsigned char* passed, int count) {
    int sum = 0;
    for (int part = 0; part < count; part += 255) {
        unsigned char partSum = 0;
        for (int i = part; i < std::min(part + 255, count); ++i) partSum += passed[i];
        sum += partSum;
    }
    return sum;
}

}  // namespace TorqEngine::detail
