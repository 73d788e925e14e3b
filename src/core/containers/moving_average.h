#pragma once

#include <deque>

namespace TorqEngine {
inline namespace datastructure {

// The average of the last few values.
class MovingAverage {
public:
    explicit MovingAverage(int windowSize) : windowSize_(windowSize) {}

    void add(float data);
    float average() const { return currentAverage_; }
    operator float() const { return currentAverage_; }
    void clear();

private:
    std::deque<float> items_;
    int windowSize_;
    float currentAverage_ = 0;
};

}  // namespace datastructure
}  // namespace TorqEngine
