/*
 * Walks round a fixed sequence by pairing a wrapping counter with a vector. The list takes the
 * counter's size from its items once, at construction, and nothing changes the items afterwards.
 * Moving only changes the counter; the item is looked up when it is asked for.
 */
#pragma once

#include <string>
#include <vector>

#include "core/errors.h"

namespace TorqEngine {
inline namespace datastructure {

// A counter that goes round from 0 to size - 1.
class CircularInt {
public:
    explicit CircularInt(int size) : size_(size) {}

    CircularInt& inc() {
        if (++value_ >= size_) value_ = 0;
        return *this;
    }
    CircularInt& dec() {
        if (--value_ < 0) value_ = size_ - 1;
        return *this;
    }
    CircularInt& operator++() { return inc(); }
    CircularInt& operator--() { return dec(); }
    void reset() { value_ = 0; }
    operator int() const { return value_; }
    std::string toString() const { return std::to_string(value_); }

private:
    int size_;
    int value_ = 0;
};

// A fixed sequence whose end is followed by its beginning.
template <class T>
class CircularList {
public:
    explicit CircularList(std::vector<T> items) : index_(static_cast<int>(items.size())), items_(std::move(items)) {}

    const T& currentItem() const {
        if (items_.empty()) throw IndexError();
        return items_[static_cast<std::size_t>(currentIdx())];
    }
    // Steps first, so on a new list of three this gives items 1, 2, 0; the first item comes from
    // currentItem().
    const T& nextItem() {
        inc();
        return currentItem();
    }
    void inc() { index_.inc(); }
    void reset() { index_.reset(); }
    int currentIdx() const { return index_; }
    int count() const { return static_cast<int>(items_.size()); }

private:
    // Must stay declared before items_: members are initialised in this order, and the size has to
    // be read before the vector is moved away.
    CircularInt index_;
    std::vector<T> items_;
};

}  // namespace datastructure
}  // namespace TorqEngine
