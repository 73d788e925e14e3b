#include "observable/seq/filtered_seq.h"

namespace TorqEngine::detail {

int countPassed(const unsigned char* passed, int count) {
    // In parts whose sum fits one byte, which lets the compiler add many at a time.
    int sum = 0;
    for (int part = 0; part < count; part += 255) {
        unsigned char partSum = 0;
        for (int i = part; i < std::min(part + 255, count); ++i) partSum += passed[i];
        sum += partSum;
    }
    return sum;
}

}  // namespace TorqEngine::detail
