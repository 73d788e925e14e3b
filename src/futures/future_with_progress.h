#pragma once

#include <numeric>

#include "futures/future.h"

namespace TorqEngine {
inline namespace concurrent {

template <class A>
class PromiseWithProgress;

// How far a future has come. Those that depend on it hold this, not the future: while it is pending it holds them. One
// that is abandoned keeps its last figure.
struct Progress {
    float now() {
        const float asked = ask ? ask() : last;
        if (ask) last = asked;  // or asking has ended it
        return last;
    }
    float last = 0;
    Function<float> ask;
};

// A future that also tells how far it has come, by convention from 0 to 1: asked on demand down the whole chain, and 1
// once it is complete.
template <class A = void>
class FutureWithProgress : public Future<A> {
public:
    ~FutureWithProgress() override { progress_->ask = {}; }

    float progress() const { return progress_->now(); }

    // As for every future, but the result reports progress too: that of this one, passed through `mapProgressFn`.
    template <class F>
    auto map(F fn, Function<float, float> mapProgressFn = {}) {
        using B = std::remove_cvref_t<std::invoke_result_t<F&, const A&>>;
        PromiseWithProgress<B> p(progressFn(mapProgressFn));
        this->onComplete([p, fn = std::move(fn)](const Validation<A>& outcome) mutable {
            outcome.hasException() ? p.reject(outcome.exception()) : p.resolve(fn(outcome.value()));
        });
        return p.futureWithProgress();
    }
    // Once the next future is there, it is the one whose progress is reported.
    template <class F>
    auto flatmap(F fn, Function<float, float> mapProgressFn = {}) {
        using Next = typename std::invoke_result_t<F&, const A&>::element_type;
        using B = typename Next::Value;
        PromiseWithProgress<B> p(progressFn(mapProgressFn));
        this->onComplete([p, fn = std::move(fn), mapProgressFn](const Validation<A>& outcome) mutable {
            if (outcome.hasException()) return p.reject(outcome.exception());
            const auto next = fn(outcome.value());
            if (const auto reporting = as<FutureWithProgress<B>>(next))
                p.setProgressFn(reporting->progressFn(mapProgressFn));
            next->onComplete([p](const Validation<B>& last) { p.completeWith(last); });
        });
        return p.futureWithProgress();
    }
    template <class B, class F>
    auto combine(const Ref<FutureWithProgress<B>>& futureB, F combineFn,
                 Function<float, float, float> combineProgressFn) {
        using C = std::remove_cvref_t<std::invoke_result_t<F&, const A&, const B&>>;
        struct State {
            std::optional<A> a;
            std::optional<B> b;
        };
        const auto state = std::make_shared<State>();
        PromiseWithProgress<C> p(
            [a = progressFn(), b = futureB->progressFn(), combineProgressFn] { return combineProgressFn(a(), b()); });
        auto finish = [state, combineFn = std::move(combineFn), p]() mutable {
            if (state->a && state->b) p.resolve(combineFn(*state->a, *state->b));
        };
        this->onComplete([state, p, finish](const Validation<A>& outcome) mutable {
            if (outcome.hasException()) return p.reject(outcome.exception());
            state->a = outcome.value();
            finish();
        });
        futureB->onComplete([state, p, finish](const Validation<B>& outcome) mutable {
            if (outcome.hasException()) return p.reject(outcome.exception());
            state->b = outcome.value();
            finish();
        });
        return p.futureWithProgress();
    }

private:
    friend class PromiseWithProgress<A>;
    template <class B>
    friend class FutureWithProgress;

    Function<float> progressFn(Function<float, float> mapProgressFn = {}) const {
        return [progress = progress_, mapProgressFn = std::move(mapProgressFn)] {
            return mapProgressFn ? mapProgressFn(progress->now()) : progress->now();
        };
    }
    void onOutcome() override { *progress_ = {1, {}}; }

    const std::shared_ptr<Progress> progress_ = std::make_shared<Progress>();
};

template <class A>
class PromiseWithProgress : public Promise<A> {
public:
    explicit PromiseWithProgress(Function<float> getProgress = {})
        : Promise<A>(Ref<Future<A>>(std::make_shared<FutureWithProgress<A>>())) {
        setProgressFn(std::move(getProgress));
    }

    Ref<FutureWithProgress<A>> futureWithProgress() const {
        return std::static_pointer_cast<FutureWithProgress<A>>(this->state_);
    }
    void setProgressFn(Function<float> progressFn) const {
        if (!this->isCompleted()) futureWithProgress()->progress_->ask = std::move(progressFn);
    }
    using Promise<A>::completeWith;
    void completeWith(const Ref<FutureWithProgress<A>>& future) const { completeWith(future, future->progressFn()); }
    void completeWith(const Ref<FutureWithProgress<A>>& future, Function<float> progressFn) const {
        setProgressFn(std::move(progressFn));
        this->completeWithFuture(future);
    }
};

template <>
class FutureWithProgress<void> {
public:
    template <class A>
    static Ref<FutureWithProgress<std::decay_t<A>>> success(A&& value) {
        PromiseWithProgress<std::decay_t<A>> p;
        p.resolve(std::forward<A>(value));
        return p.futureWithProgress();
    }
    // Reports the failure as one that nobody handles.
    template <class A>
    static Ref<FutureWithProgress<A>> failure(Exception error) {
        PromiseWithProgress<A> p;
        p.reject(std::move(error));
        return p.futureWithProgress();
    }
    template <class A>
    static Ref<FutureWithProgress<A>> failure(const std::string& message) {
        return failure<A>(Exception(Error(message)));
    }

    template <class F>
    static auto exceptionToFailure(F fn) -> std::invoke_result_t<F&> {
        using A = typename std::invoke_result_t<F&>::element_type::Value;
        try {
            return fn();
        } catch (...) {
            return failure<A>(Exception::current().message());
        }
    }

    // Fails with the first failure in time; succeeds when the last has come.
    template <class D, class F>
    static auto reduce(const std::vector<Ref<FutureWithProgress<D>>>& futures, F combineFn,
                       Function<std::vector<float>, float> combineProgressFn) {
        using E = std::remove_cvref_t<std::invoke_result_t<F&, const std::vector<D>&>>;
        std::vector<Function<float>> sources;
        for (const auto& future : futures) sources.push_back(future->progressFn());
        PromiseWithProgress<E> p([sources, combineProgressFn] {
            std::vector<float> parts;
            for (const auto& source : sources) parts.push_back(source());
            return combineProgressFn(parts);
        });
        const std::vector<Ref<Future<D>>> plain(futures.begin(), futures.end());
        Future<>::reduceInto<E>(p, plain, std::move(combineFn));
        return p.futureWithProgress();
    }
    // All values in the order of the inputs; its progress is the mean of theirs.
    template <class A>
    static Ref<FutureWithProgress<std::vector<A>>> sequence(const std::vector<Ref<FutureWithProgress<A>>>& futures) {
        if (futures.empty()) return success(std::vector<A>());
        return reduce(
            futures, [](const std::vector<A>& values) { return values; },
            [](const std::vector<float>& parts) {
                return std::accumulate(parts.begin(), parts.end(), 0.0f) / static_cast<float>(parts.size());
            });
    }

    template <class T, class F>
    static Ref<FutureWithProgress<T>> recoverWith(const Ref<FutureWithProgress<T>>& f, F fn) {
        PromiseWithProgress<T> p(f->progressFn());
        f->onComplete([p, fn = std::move(fn)](const Validation<T>& outcome) mutable {
            if (!outcome.hasException()) return p.completeWith(outcome);
            const Ref<FutureWithProgress<T>> second = fn(outcome.exception());
            p.setProgressFn(second->progressFn());
            second->onComplete(
                [p, outcome](const Validation<T>& last) { p.completeWith(last.hasException() ? outcome : last); });
        });
        return p.futureWithProgress();
    }

    // Calls `handler` with the progress once a frame for as long as the future is pending.
    template <class A>
    static TaskCancelAction reportProgressPerFrame(const Ref<FutureWithProgress<A>>& future, Procedure<float> handler) {
        auto task = std::make_shared<TaskCancelAction>();  // the step cancels itself; the scheduler then lets go of it
        *task = SchedulerFactory::getScheduler()->addRepeatedFrameNumberSchedule(
            0, 1, [future, handler = std::move(handler), task] {
                future->isCompleted() ? task->dispatch() : handler(future->progress());
            });
        return *task;
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
