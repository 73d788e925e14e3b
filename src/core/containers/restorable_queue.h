/*
 * Hands out the items of a fixed vector in order by moving an index, so nothing is erased and
 * restoring only sets the index back to zero.
 */
#pragma once

#include <vector>

#include "core/errors.h"

namespace TorqEngine {
inline namespace datastructure {

// A fixed queue that can be started again.
template <class T>
class RestorableQueue {
public:
    explicit RestorableQueue(std::vector<T> items) : items_(std::move(items)) {}

    const T& dequeue() {
        // On an empty queue peek throws before the index moves, so index_ stays within the item
        // count.
        const T& item = peek();
        ++index_;
        return item;
    }
    const T& peek() const {
        if (currentCount() == 0) throw InvalidOperationError("Queue is empty!");
        return items_[index_];
    }
    int totalCount() const { return static_cast<int>(items_.size()); }
    int currentCount() const { return static_cast<int>(items_.size() - index_); }
    void restore() { index_ = 0; }

private:
    std::size_t index_ = 0;
    std::vector<T> items_;
};

}  // namespace datastructure
}  // namespace TorqEngine
