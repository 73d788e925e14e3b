#pragma once

#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <boost/smart_ptr/intrusive_ref_counter.hpp>
#include <concepts>
#include <functional>
#include <memory>
#include <tuple>
#include <type_traits>
#include <utility>

#include "core/object.h"

namespace TorqEngine {

namespace detail {

// What a callback calls, without its signature.
struct CallableBody : boost::intrusive_ref_counter<CallableBody> {
    virtual ~CallableBody() = default;
    virtual bool equals(const CallableBody&) const { return false; }
};
template <class F>
struct CallableHolder final : CallableBody {
    template <class G>
    explicit CallableHolder(G&& made) : callable(std::forward<G>(made)) {}
    bool equals(const CallableBody& other) const override {
        if constexpr (std::equality_comparable<F>) {
            auto same = dynamic_cast<const CallableHolder*>(&other);
            return same && callable == same->callable;
        } else {
            return this == &other;
        }
    }
    F callable;
};

// A callback of any signature, for code that only keeps it.
struct AnyCallback {
    boost::intrusive_ptr<CallableBody> body;
    void (*call)() = nullptr;
};

}  // namespace detail

template <class Signature>
class Callback;

// A callable value that may be empty and can be compared: two callbacks are equal when one was copied from the other,
// or when both were made from equal callables, such as the same method bound to the same object.
template <class R, class... A>
class Callback<R(A...)> {
    using Call = R (*)(detail::CallableBody*, A...);

public:
    Callback() = default;
    Callback(std::nullptr_t) {}
    template <class F>
        requires(!std::same_as<std::remove_cvref_t<F>, Callback> && std::is_invocable_r_v<R, std::decay_t<F>&, A...>)
    Callback(F&& callable) {
        using Holder = detail::CallableHolder<std::decay_t<F>>;
        if constexpr (requires(const std::decay_t<F>& c) { c == nullptr; }) {
            if (callable == nullptr) return;
        }
        any_.body = new Holder(std::forward<F>(callable));
        const Call call = [](detail::CallableBody* body, A... args) -> R {
            return std::invoke(static_cast<Holder*>(body)->callable, std::forward<A>(args)...);
        };
        any_.call = reinterpret_cast<void (*)()>(call);
    }

    // The call may empty or replace the variable that holds the callback.
    R operator()(A... args) const {
        const detail::AnyCallback held = any_;
        return call(held, std::forward<A>(args)...);
    }
    // The same for whoever cannot lose the callback while it runs: quicker, since nothing is counted.
    R callHeld(A... args) const { return call(any_, std::forward<A>(args)...); }
    explicit operator bool() const { return any_.body != nullptr; }

    friend bool operator==(const Callback& a, const Callback& b) {
        const auto &x = a.any_.body, &y = b.any_.body;
        return x == y || (x && y && x->equals(*y));
    }
    friend bool operator==(const Callback& a, std::nullptr_t) { return !a.any_.body; }

    // For keeping it without its signature, and calling it later as what it was.
    detail::AnyCallback release() && { return std::exchange(any_, {}); }
    static R call(const detail::AnyCallback& callback, A... args) {
        if (!callback.body) throw NullReferenceError();
        return reinterpret_cast<Call>(callback.call)(callback.body.get(), std::forward<A>(args)...);
    }

private:
    detail::AnyCallback any_;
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
        requires(std::invocable<Method, T*, A...>)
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
