#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "core/compare.h"

namespace TorqEngine {

// The smallest element first, in logarithmic time. Elements that compare equal leave in an order that these rules fix:
// the first that was pushed, then the others backwards.
template <class T>
class Heap {
public:
    void push(T t) {
        sorted_.clear();
        std::size_t at = elements_.size();
        elements_.push_back(std::move(t));
        while (at > 0) {
            const std::size_t parent = (at - 1) / 2;
            if (!less(at, parent)) break;
            std::swap(elements_[at], elements_[parent]);
            at = parent;
        }
    }
    const T& top() const {
        if (elements_.empty()) throw InvalidOperationError("Heap size was zero");
        return elements_.front();
    }
    T pop() {
        top();
        sorted_.clear();
        T first = std::move(elements_.front());
        if (elements_.size() > 1) elements_.front() = std::move(elements_.back());
        elements_.pop_back();
        for (std::size_t at = 0;;) {
            std::size_t least = at;
            for (const std::size_t child : {2 * at + 1, 2 * at + 2})
                if (child < elements_.size() && less(child, least)) least = child;
            if (least == at) return first;
            std::swap(elements_[at], elements_[least]);
            at = least;
        }
    }
    std::size_t size() const { return elements_.size(); }
    bool empty() const { return elements_.empty(); }
    void clear() {
        sorted_.clear();
        elements_.clear();
    }
    // All elements, the smallest first. They are sorted once, until one comes or goes.
    const std::vector<T>& sorted() const {
        if (sorted_.empty()) {
            sorted_ = elements_;
            std::stable_sort(sorted_.begin(), sorted_.end(),
                             [](const T& a, const T& b) { return compare(a, b) < 0; });
        }
        return sorted_;
    }

private:
    bool less(std::size_t a, std::size_t b) const { return compare(elements_[a], elements_[b]) < 0; }

    std::vector<T> elements_;
    mutable std::vector<T> sorted_;
};

}  // namespace TorqEngine
