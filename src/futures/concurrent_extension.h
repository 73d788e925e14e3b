/*
 * Static helpers that put a condition, a conversion or a recovery around the basic operations of
 * futures and validations. The checking ones compare an answer by `equals` and differ in what a
 * match sets off: a callback beside the answer, or a future or validation that takes its place.
 * The helpers for validations work at once on results that are already there, and hand a failure
 * on without calling the function.
 */
#pragma once

#include "core/log_util.h"
#include "events/dispatch.h"
#include "futures/future.h"

namespace TorqEngine {
inline namespace concurrent {

// Continuations that the game's flows need again and again: go on only after an expected answer, carry a validation
// through a future, join validations.
class ConcurrentExtension {
public:
    // `callback` runs when the future succeeds with `value`.
    template <class F, class A = typename F::Value>
    static void onSuccessCheck(const Ref<F>& future, std::type_identity_t<A> value, Procedure<> callback) {
        // Value and callback are moved into the closure, so it needs nothing of the caller's when
        // the answer comes later.
        future->onSuccess([value = std::move(value), callback = std::move(callback)](const A& v) {
            if (equals(v, value)) ProcedureExtension::dispatch(callback);
        });
    }
    template <class F, class T = typename F::Value>
    static Ref<Future<T>> mapCheck(const Ref<F>& future, std::type_identity_t<T> check, Procedure<> action) {
        // The answer is passed on unchanged, whether or not `action` was called.
        return future->map([check = std::move(check), action = std::move(action)](const T& v) {
            if (equals(v, check)) ProcedureExtension::dispatch(action);
            return v;
        });
    }
    // The future that `action` returns takes over after the expected answer.
    template <class F, class T = typename F::Value>
    static Ref<Future<T>> flatmapCheck(const Ref<F>& future, std::type_identity_t<T> check,
                                       Function<Ref<Future<T>>> action) {
        // `action` is called only on a match, so its work doesn't begin otherwise. With `check` 3,
        // an answer of 3 gives the future from `action`, and an answer of 4 gives a success with
        // 4.
        return Ref<Future<T>>(future)->flatmap([check = std::move(check), action = std::move(action)](const T& v) {
            return equals(v, check) ? action() : Future<>::success(v);
        });
    }
    // What `func` throws becomes the failure.
    template <class F, class Map, class A = typename F::Value>
    static auto tryMap(const Ref<F>& future, Map func) {
        using B = std::remove_cvref_t<std::invoke_result_t<Map&, const A&>>;
        // B is the result type without reference and const, so a `func` that returns `const int&`
        // gives a validation of int. The closure is mutable because `func` may change its own
        // state.
        return Ref<Future<A>>(future)->flatmap(
            [func = std::move(func)](const A& x) mutable { return Validation<B>([&] { return func(x); }); });
    }
    // Saves failures of one type of exception only.
    template <class T, class F, class Recover, class A = typename F::Value>
    static Ref<Future<A>> recoverWithException(const Ref<F>& future, Recover func) {
        return Future<>::recoverWith(future,
                                     [func = std::move(func)](const Exception& error) mutable -> Ref<Future<A>> {
                                         // Null when the error is of another type. That error is
                                         // then passed on as the failure, so a later recovery can
                                         // still deal with it.
                                         const T* wanted = error.template as<T>();
                                         return wanted ? func(*wanted) : Future<>::failure<A>(error);
                                     });
    }
    template <class F, class Next>
    static auto flatmap(const Ref<F>& future, Next func) {
        return future->flatmap(std::move(func));
    }
    template <class F, class T = typename F::Value>
    static Ref<Future<T>> validateWith(const Ref<F>& future, std::type_identity_t<T> check,
                                       Function<Validation<T>> func) {
        // Both branches need the same type, so an answer that doesn't match is wrapped in a
        // validation of its own.
        return Ref<Future<T>>(future)->flatmap([check = std::move(check), func = std::move(func)](const T& v) {
            return equals(v, check) ? func() : Validation<T>(v);
        });
    }

    template <class A, class F>
    static auto map(const Validation<A>& validation, F func) {
        using B = std::remove_cvref_t<std::invoke_result_t<F&, const A&>>;
        // A failure is carried over into the new type. Otherwise a value of 4 and a `func` that
        // doubles give a validation of 8.
        return validation.hasException() ? Validation<B>(validation.exception())
                                         : Validation<B>(B(func(validation.value())));
    }
    template <class A, class F>
    static auto flatmap(const Validation<A>& validation, F func) -> std::invoke_result_t<F&, const A&> {
        // The exception is returned in place of the result of `func`, so that result must be a
        // type that an exception converts to, such as a validation.
        if (validation.hasException()) return validation.exception();
        return func(validation.value());
    }
    // True when all have succeeded, else the first failure. Every failure is logged.
    template <class T>
    static Validation<bool> batch(const std::vector<Validation<T>>& validations) {
        // Starts as a success, so an empty list gives true.
        Validation<bool> result(true);
        for (std::size_t i = 0; i < validations.size(); ++i) {
            if (!validations[i].hasException()) continue;
            LogUtil::logError(validations[i].exception().trace());
            // Later failures don't replace the first: of a success, failure A and failure B, both
            // failures are logged and A is returned.
            if (!result.hasException()) result = validations[i].exception();
        }
        return result;
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
