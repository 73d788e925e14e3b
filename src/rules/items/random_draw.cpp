/*
 * Picks pool entries by their shares: one random number is used up along a shuffled order of the
 * entries.
 */
#include "rules/items/random_draw.h"

#include <numeric>

namespace Kelmar::inline Hoardkeep {

std::size_t RandomPoolDrawer::drawIndex(const std::vector<double>& shares, Random random) {
    double threshold = random.unit();
    std::vector<std::size_t> order(shares.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    random.shuffle(order);
    // With shares 0.5, 0.3 and 0.2, order 2, 0, 1 and threshold 0.6, entry 2 leaves 0.4, which
    // fits into 0.5, so index 0 is drawn.
    for (const std::size_t index : order) {
        if (threshold <= shares[index]) return index;
        threshold -= shares[index];
    }
    constexpr double rounding = 1e-6;  // of shares that add up to 1 on paper
    if (!order.empty() && threshold < rounding) return order.back();
    throw ArgumentError("total probabilties of pool is invalid");
}

std::vector<std::size_t> RandomPoolDrawer::drawIndexMultiple(const std::vector<double>& shares, int count) {
    std::vector<std::size_t> drawn;
    while (count-- > 0) drawn.push_back(drawIndex(shares));
    return drawn;
}

}  // namespace Kelmar::inline Hoardkeep
