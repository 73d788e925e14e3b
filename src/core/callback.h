#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <tuple>
#include <type_traits>
#include <utility>

#include "core/object.h"

namespace TorqEngine {

template <class Signature>
class Callback;

// A callable value that may be empty and can be compared: two callbacks are equal when one was copied from the other,
// or when both were made from equal callables, such as the same method bound to the same object.
template <class R, class... A>
class Callback<R(A...)> {
public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class F>
        requires(!std::same_as<std::remove_cvref_t<F>, Callback> && std::is_invocable_r_v<R, std::decay_t<F>&, A...>)
    Callback(F&& callable) {
        using Callable = std::decay_t<F>;
        if constexpr (requires(const Callable& c) { c == nullptr; }) {
            if (callable == nullptr) return;
        }
        body_ = std::make_shared<Holder<Callable>>(std::forward<F>(callable));
        call_ = [](Body* body, A... args) -> R {
            return std::invoke(static_cast<Holder<Callable>*>(body)->callable, std::forward<A>(args)...);
        };
    }

    R operator()(A... args) const {
        if (!body_) throw NullReferenceError();
        return call_(body_.get(), std::forward<A>(args)...);
    }
    explicit operator bool() const { return body_ != nullptr; }

    friend bool operator==(const Callback& a, const Callback& b) {
        return a.body_ == b.body_ || (a.body_ && b.body_ && a.body_->equals(*b.body_));
    }
    friend bool operator==(const Callback& a, std::nullptr_t) { return !a.body_; }

private:
    struct Body {
        virtual ~Body() = default;
        virtual bool equals(const Body&) const { return false; }
    };
    template <class F>
    struct Holder final : Body {
        template <class G>
        explicit Holder(G&& made) : callable(std::forward<G>(made)) {}
        bool equals(const Body& other) const override {
            if constexpr (std::equality_comparable<F>) {
                auto same = dynamic_cast<const Holder*>(&other);
                return same && callable == same->callable;
            } else {
                return this == &other;
            }
        }
        F callable;
    };

    R (*call_)(Body*, A...) = nullptr;
    std::shared_ptr<Body> body_;
};

namespace detail {
template <class Arguments, class Indexes>
struct FunctionShape;
template <class... T, std::size_t... I>
struct FunctionShape<std::tuple<T...>, std::index_sequence<I...>> {
    using All = std::tuple<T...>;
    using type = Callback<std::tuple_element_t<sizeof...(I), All>(const std::tuple_element_t<I, All>&...)>;
};
}  // namespace detail

inline namespace concurrent {

// A callback whose result nobody wants; arguments travel by reference.
template <class... A>
using Procedure = Callback<void(const A&...)>;

// The last type is the result: `Function<int, std::string, bool>` takes an int and a text and returns a bool.
template <class... T>
using Function = typename detail::FunctionShape<std::tuple<T...>, std::make_index_sequence<sizeof...(T) - 1>>::type;

}  // namespace concurrent

// A method together with its object, known by plain pointer. The object is pinned for the length of each call, so that
// it may drop its last owner in mid-call.
template <class T, class Method>
struct Bound {
    T* object;
    Method method;

    template <class... A>
        requires std::invocable<Method, T*, A...>
    decltype(auto) operator()(A&&... args) const {
        [[maybe_unused]] std::shared_ptr<const void> pin;
        if constexpr (std::is_base_of_v<Object, T>) pin = object->weak_from_this().lock();
        return std::invoke(method, object, std::forward<A>(args)...);
    }
    bool operator==(const Bound&) const = default;
};

template <class T, class Method>
Bound<T, Method> bind(T* object, Method method) {
    return {object, method};
}

}  // namespace TorqEngine
