#pragma once

#include <algorithm>
#include <vector>

#include "core/callback.h"
#include "core/compare.h"

namespace TorqEngine {
inline namespace datastructure {

// A view of a list that shows empty values in place of the elements that fail a condition. They still count.
template <class T>
class MaskedList {
public:
    // The list stays the caller's and must live as long as the view.
    MaskedList(const std::vector<T>& list, Function<T, bool> condition)
        : list_(&list), condition_(std::move(condition)) {}

    T operator[](int index) const {
        if (index < 0 || index >= count()) throw IndexError();
        const T& item = (*list_)[static_cast<std::size_t>(index)];
        return condition_(item) ? item : T{};
    }
    int count() const { return static_cast<int>(list_->size()); }
    bool contains(const T& item) const { return indexOf(item) >= 0; }
    int indexOf(const T& item) const {
        if (!condition_(item)) return -1;
        const auto at = std::find_if(list_->begin(), list_->end(), [&](const T& there) { return same(there, item); });
        return at == list_->end() ? -1 : static_cast<int>(at - list_->begin());
    }
    // Copies everything, masked or not.
    void copyTo(std::vector<T>& array, std::size_t arrayIndex) const {
        if (arrayIndex > array.size() || array.size() - arrayIndex < list_->size())
            throw ArgumentError("Destination array was not long enough.");
        std::copy(list_->begin(), list_->end(), array.begin() + static_cast<std::ptrdiff_t>(arrayIndex));
    }

    // For code that takes any list: whatever would write to this one fails.
    bool isReadOnly() const { return true; }
    void update(int /*index*/, const T&) const { refuse(); }
    void add(const T&) const { refuse(); }
    void insert(int /*index*/, const T&) const { refuse(); }
    void remove(const T&) const { refuse(); }
    void removeAt(int /*index*/) const { refuse(); }
    void clear() const { refuse(); }

    struct Walk {
        using value_type = T;
        using difference_type = std::ptrdiff_t;

        const MaskedList* list = nullptr;
        int index = 0;

        T operator*() const { return (*list)[index]; }
        Walk& operator++() { return ++index, *this; }
        Walk operator++(int) { return {list, index++}; }
        bool operator==(const Walk&) const = default;
    };
    Walk begin() const { return {this, 0}; }
    Walk end() const { return {this, count()}; }

private:
    [[noreturn]] static void refuse() { throw NotSupportedError("Read Only"); }

    const std::vector<T>* list_;
    Function<T, bool> condition_;
};

}  // namespace datastructure
}  // namespace TorqEngine
