#pragma once

#include <variant>

#include "core/callback.h"

namespace TorqEngine {
inline namespace datastructure {

// One of two values, the left or the right one.
template <class A, class B>
class Either {
public:
    static Either left(A value) { return Either(std::in_place_index<0>, std::move(value)); }
    static Either right(B value) { return Either(std::in_place_index<1>, std::move(value)); }
    // A function of an Either as one of plain left or right values.
    template <class T>
    static Function<A, T> left(Function<Either, T> fn) {
        return [fn = std::move(fn)](const A& value) { return fn(left(value)); };
    }
    template <class T>
    static Function<B, T> right(Function<Either, T> fn) {
        return [fn = std::move(fn)](const B& value) { return fn(right(value)); };
    }

    // Calls the one that fits and returns its result.
    template <class OnLeft, class OnRight>
    auto match(const OnLeft& onLeft, const OnRight& onRight) const {
        return held_.index() == 0 ? onLeft(std::get<0>(held_)) : onRight(std::get<1>(held_));
    }

private:
    template <std::size_t side, class T>
    Either(std::in_place_index_t<side> index, T value) : held_(index, std::move(value)) {}

    std::variant<A, B> held_;
};

}  // namespace datastructure
}  // namespace TorqEngine
