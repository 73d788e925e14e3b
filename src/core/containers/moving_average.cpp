/*
 * Keeps a mean over a sliding window: while the window fills, the values held are summed afresh,
 * and once it is full the mean is only adjusted.
 */
#include "core/containers/moving_average.h"

#include <numeric>

#include "core/errors.h"

namespace TorqEngine {
inline namespace datastructure {

void MovingAverage::add(float data) {
    if (windowSize_ < 1) throw InvalidOperationError("An average needs room for one value at least");
    const auto n = static_cast<float>(windowSize_);
    if (items_.size() == static_cast<std::size_t>(windowSize_)) {
        // With a window of 4, mean 5, front 2 and new value 6, this gives 1.5 + (5 - 0.5) = 6.
        currentAverage_ = data / n + (currentAverage_ - items_.front() / n);
        items_.pop_front();
        items_.push_back(data);
        return;
    }
    items_.push_back(data);
    currentAverage_ = std::accumulate(items_.begin(), items_.end(), 0.0f) / static_cast<float>(items_.size());
}

void MovingAverage::clear() {
    items_.clear();
    currentAverage_ = 0;
}

}  // namespace datastructure
}  // namespace TorqEngine
