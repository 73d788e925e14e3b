#pragma once

#include "engine/operation.h"
#include "futures/future_with_progress.h"

namespace TorqStage {

using namespace TorqEngine;

// The engine's operations as futures: their progress, and `take` of the operation once it is done. An error of the
// operation, or of `take`, fails the future.
template <class O, class Take>
auto futureOf(const Ref<O>& operation, Take take) {
    using A = std::remove_cvref_t<std::invoke_result_t<Take&, O&>>;
    PromiseWithProgress<A> promise([operation = std::weak_ptr<O>(operation)] {
        const auto running = operation.lock();
        return running ? running->progress() : 0.0f;
    });
    operation->whenDone([promise, take, operation = operation.get()]() mutable {
        if (operation->error()) return promise.reject(operation->error());
        Validation<A> outcome([&] { return A(take(*operation)); });
        promise.completeWith(outcome);
    });
    return promise.futureWithProgress();
}

template <class T>
Ref<FutureWithProgress<Ref<T>>> futureOf(const Ref<engine::Load<T>>& load) {
    return futureOf(load, [](engine::Load<T>& done) { return done.result(); });
}

// A step for `flatmap` whose errors fail the future instead of leaving it pending for good.
template <class F>
auto attempt(F fn) {
    return [fn = std::move(fn)](const auto& value) mutable {
        using Result = std::remove_cvref_t<decltype(fn(value))>;
        if constexpr (requires { typename Result::element_type::Outcome; }) {
            using A = typename Result::element_type::Value;
            try {
                return fn(value);
            } catch (...) {
                return Result(FutureWithProgress<>::failure<A>(Exception::current()));
            }
        } else {
            try {
                return FutureWithProgress<>::success(fn(value));
            } catch (...) {
                return FutureWithProgress<>::failure<Result>(Exception::current());
            }
        }
    };
}

}  // namespace TorqStage
