#pragma once

#include <algorithm>
#include <vector>

#include "core/compare.h"
#include "core/errors.h"

namespace TorqEngine {
inline namespace datastructure {

// A stack from which any element can be taken out.
template <class T>
class PluckableStack {
public:
    void push(T item) { stack_.push_back(std::move(item)); }
    T pop() {
        T top = std::move(const_cast<T&>(peek()));
        stack_.pop_back();
        return top;
    }
    const T& peek() const {
        if (stack_.empty()) throw InvalidOperationError("Stack is empty!");
        return stack_.back();
    }
    // Removes the lowest of the elements equal to this one; tells whether there was one.
    bool pluck(const T& itemToRemove) {
        const auto at =
            std::find_if(stack_.begin(), stack_.end(), [&](const T& item) { return same(item, itemToRemove); });
        if (at == stack_.end()) return false;
        stack_.erase(at);
        return true;
    }
    int count() const { return static_cast<int>(stack_.size()); }

private:
    std::vector<T> stack_;
};

}  // namespace datastructure
}  // namespace TorqEngine
