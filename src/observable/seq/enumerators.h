#pragma once

#include <cstddef>
#include <iterator>
#include <memory>
#include <optional>
#include <vector>

#include "core/errors.h"

namespace TorqEngine {
inline namespace observable {

// One walk over a sequence. It stands before the first element until `moveNext` has been called.
template <class T>
class IEnumeratorCV {
public:
    virtual ~IEnumeratorCV() = default;
    virtual bool moveNext() = 0;
    virtual T current() const = 0;
};

template <class T>
using Itor = std::unique_ptr<IEnumeratorCV<T>>;

// A walk over one value, copied when the walk begins, or over none.
template <class T>
class SingleEnumeratorCV final : public IEnumeratorCV<T> {
public:
    SingleEnumeratorCV() : atEnd_(true) {}
    explicit SingleEnumeratorCV(T content) : content_(std::move(content)) {}

    bool moveNext() override {
        atEnd_ = atEnd_ || atElement_;
        return atElement_ = !atEnd_;
    }
    T current() const override {
        if (atElement_) return *content_;
        throw Error("no current element");
    }

private:
    std::optional<T> content_;
    bool atEnd_ = false;
    bool atElement_ = false;
};

// Several walks, one after the other.
template <class T>
class ConcatedEnumeratorCV final : public IEnumeratorCV<T> {
public:
    explicit ConcatedEnumeratorCV(std::vector<Itor<T>> walks) : walks_(std::move(walks)) {}

    bool moveNext() override {
        while (at_ < walks_.size() && !walks_[at_]->moveNext()) ++at_;
        return at_ < walks_.size();
    }
    T current() const override { return walks_.at(at_)->current(); }

private:
    std::vector<Itor<T>> walks_;
    std::size_t at_ = 0;
};

// What `for (auto value : *seq)` and the standard algorithms step through.
template <class T>
class SeqIterator {
public:
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    using iterator_category = std::input_iterator_tag;
    using reference = T;
    using pointer = void;

    SeqIterator() = default;
    explicit SeqIterator(Itor<T> walk) : walk_(std::move(walk)) { ++*this; }

    T operator*() const { return walk_->current(); }
    SeqIterator& operator++() {
        if (!walk_->moveNext()) walk_ = nullptr;
        return *this;
    }
    void operator++(int) { ++*this; }
    bool operator==(const SeqIterator& other) const { return walk_ == other.walk_; }

private:
    std::shared_ptr<IEnumeratorCV<T>> walk_;
};

}  // namespace observable
}  // namespace TorqEngine
