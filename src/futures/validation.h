#pragma once

#include <concepts>
#include <type_traits>

#include "core/text.h"

namespace TorqEngine {
inline namespace concurrent {

// The outcome of something that could fail: a value or an error. Made from a value, an error, or a function that
// returns one or throws the other; it never changes afterwards.
template <class T>
class Validation {
public:
    using Value = T;

    Validation() = default;
    Validation(T value) : value_(std::move(value)) {}
    Validation(Exception exception) : exception_(std::move(exception)), failed_(true) {}
    template <class E>
        requires(std::derived_from<std::remove_cvref_t<E>, std::exception>)
    Validation(E&& error) : Validation(Exception(std::forward<E>(error))) {}
    // Runs the function at once. One that returns a validation hands on its outcome.
    template <class F>
        requires(!std::same_as<std::remove_cvref_t<F>, T> &&
                 (std::is_invocable_r_v<T, F&> ||
                  std::is_invocable_r_v<Validation, F&>)&&!std::is_void_v<std::invoke_result_t<F&>>)
    Validation(F&& function) {
        try {
            if constexpr (std::same_as<std::remove_cvref_t<std::invoke_result_t<F&>>, Validation>)
                *this = function();
            else
                value_ = function();
        } catch (...) {
            exception_ = Exception::current();
            failed_ = true;
        }
    }

    bool hasException() const { return failed_; }
    const Exception& exception() const { return exception_; }
    const T& value() const { return value_; }  // of a failure: the type's default

    std::string toString() const { return failed_ ? exception_.message() : toText(value_); }

private:
    T value_{};
    Exception exception_;
    bool failed_ = false;
};

template <class T>
using ValidationImpl = Validation<T>;

}  // namespace concurrent
}  // namespace TorqEngine
