#pragma once

#include <optional>
#include <vector>

#include "core/callback.h"
#include "core/main_thread.h"
#include "core/pair.h"
#include "core/scheduling/scheduler.h"
#include "core/value.h"
#include "events/failures.h"
#include "futures/validation.h"

namespace TorqEngine {
inline namespace concurrent {

template <class A = void>
class Future;
template <class A>
class Promise;

// Result types whose unhandled failures are not reported.
class PromiseLogging {
public:
    static void mute(const std::type_info& type);
    static bool isMuted(const std::type_info& type);
};

// A result that arrives later: a value or an error, once. Callbacks run inside the call that completes it, those for
// `onComplete` first; given to a future that is complete, they run at once. What they throw reaches whoever made them
// run, after the others have heard. Futures belong to the main thread: another one posts the outcome there.
template <class A>
class Future {
public:
    using Value = A;
    using Outcome = Validation<A>;

    virtual ~Future() = default;

    bool isCompleted() const { return outcome_.has_value(); }
    bool isSuccess() const { return outcome_ && !outcome_->hasException(); }
    bool isFailure() const { return outcome_ && outcome_->hasException(); }
    // Throws the error of a failed future, and an error while there is no result.
    const A& value() const {
        if (!outcome_) throw InvalidOperationError("incomplete future");
        if (outcome_->hasException()) outcome_->exception().rethrow();
        return outcome_->value();
    }
    Exception exception() const { return outcome_ ? outcome_->exception() : Exception(); }
    const std::string& message() const { return message_; }  // what it is about, if its promise says so

    template <class F>
    void onComplete(F handler) {
        handled_ = true;
        follow(true, std::move(handler));
    }
    template <class F>
    void onSuccess(F handler) {
        follow(false, [handler = std::move(handler)](const Outcome& outcome) mutable {
            if (!outcome.hasException()) handler(outcome.value());
        });
    }
    template <class F>
    void onFailure(F handler) {
        handled_ = true;
        follow(false, [handler = std::move(handler)](const Outcome& outcome) mutable {
            if (outcome.hasException()) handler(outcome.exception());
        });
    }

    // The future of what `fn` makes of the value. An error passes on unchanged.
    template <class F>
    auto map(F fn) {
        return then<std::remove_cvref_t<std::invoke_result_t<F&, const A&>>>(std::move(fn));
    }
    // `fn` returns the future, or the validation, that decides the outcome.
    template <class F>
    auto flatmap(F fn) {
        using Next = std::remove_cvref_t<std::invoke_result_t<F&, const A&>>;
        if constexpr (requires { typename Next::element_type; }) {
            using B = typename Next::element_type::Value;
            if (known_ && isSuccess()) {
                const A value = outcome_->value();  // a copy, since `fn` may drop the future
                return Ref<Future<B>>(fn(value));
            }
            Promise<B> p(known_);
            auto future = p.future();
            onComplete([fn = std::move(fn), p = std::move(p)](const Outcome& outcome) mutable {
                outcome.hasException() ? p.reject(outcome.exception()) : p.completeWithFuture(fn(outcome.value()));
            });
            return future;
        } else {
            return then<typename Next::Value>(std::move(fn));
        }
    }
    // `fn` sees the outcome before anybody who follows the returned future, which has the same one.
    template <class F>
    Ref<Future> andThen(F fn) {
        Promise<A> p(known_);
        onComplete([fn = std::move(fn), p](const Outcome& outcome) mutable {
            fn(outcome);
            p.completeWith(outcome);
        });
        return p.future();
    }

protected:
    friend class Promise<A>;
    template <class B>
    friend class Future;

    // One who waits for the outcome. Early ones, by `onComplete`, hear it before the others.
    struct Follower {
        struct End {
            void operator()(Follower* follower) const { follower->inside ? follower->~Follower() : delete follower; }
        };
        using Owner = std::unique_ptr<Follower, End>;

        virtual ~Follower() {
            while (next) next = std::move(next->next);  // one by one: a long row would fill the stack
        }
        virtual void hear(const Outcome& outcome) = 0;
        bool early = false;
        bool inside = false;  // it lies in the future's own memory
        Owner next;
    };

    template <class F>
    void follow(bool early, F handler) {
        struct With final : Follower {
            explicit With(F made) : handler(std::move(made)) {}
            void hear(const Outcome& outcome) override { handler(outcome); }
            F handler;
        };
        assertMainThread();
        if (isCompleted()) {
            const Outcome outcome = *outcome_;  // a copy, since the handler may drop the future
            return handler(outcome);
        }
        const bool inside = !followers_ && sizeof(With) <= sizeof(room_) && alignof(With) <= alignof(void*);
        end_->reset(inside ? new (room_) With(std::move(handler)) : new With(std::move(handler)));
        (*end_)->early = early;
        (*end_)->inside = inside;
        end_ = &(*end_)->next;
    }

    // The future of what `fn`, which returns a B or its validation, makes of the value.
    template <class B, class F>
    Ref<Future<B>> then(F fn) {
        Promise<B> p(known_);
        auto future = p.future();
        onComplete([fn = std::move(fn), p = std::move(p)](const Outcome& outcome) mutable {
            p.state_->complete(outcome.hasException() ? Validation<B>(outcome.exception())
                                                      : Validation<B>(fn(outcome.value())));
        });
        return future;
    }

    // The caller holds this future until it returns: a handler may drop all others that do.
    void complete(Outcome outcome);
    // Before anybody hears of the outcome.
    virtual void onOutcome() {}

    std::optional<Outcome> outcome_;
    std::string message_;
    bool known_ = false;    // made with its outcome: a failure that nobody handles is not reported
    bool handled_ = false;  // somebody hears of a failure
    alignas(void*) std::byte room_[6 * sizeof(void*)];  // for the first follower: a step of a chain is one allocation
    typename Follower::Owner followers_;
    typename Follower::Owner* end_ = &followers_;
};

namespace detail_futures {
void reportUnhandled(const std::type_info& type, const Exception& error);
}

template <class A>
void Future<A>::complete(Outcome outcome) {
    assertMainThread();
    if (isCompleted()) return;
    outcome_ = std::move(outcome);
    onOutcome();
    const auto followers = std::move(followers_);  // nobody joins them any more: whoever comes now is called at once
    Failures failures;
    for (const bool early : {true, false})
        for (auto* follower = followers.get(); follower; follower = follower->next.get())
            if (follower->early == early) failures.attempt([&] { follower->hear(*outcome_); });
    if (isFailure() && !handled_ && !known_) detail_futures::reportUnhandled(typeid(A), outcome_->exception());
    if (failures) failures.rethrow();
}

// The writing side of a future: the first `resolve` or `reject` decides, later ones are ignored. Copies write the same
// future.
template <class A>
class Promise {
public:
    Promise() : state_(std::make_shared<Future<A>>()) {}

    const Ref<Future<A>>& future() const { return state_; }
    void resolve(A result) const { complete(std::move(result)); }
    void reject(Exception error) const { complete(std::move(error)); }
    void reject(const std::string& message) const { reject(Exception(Error(message))); }
    void reject(const char* message) const { reject(std::string(message)); }
    void completeWith(const Validation<A>& validation) const { complete(validation); }
    template <class F>
    void completeWithFuture(Ref<F> future) const {
        const Promise p = *this;  // whoever hears of it may drop this one
        future->onSuccess([p](const A& value) { p.resolve(value); });
        future->onFailure([p](const Exception& error) { p.reject(error); });
    }
    bool isCompleted() const { return state_->isCompleted(); }
    bool isResolved() const { return state_->isSuccess(); }
    bool isRejected() const { return state_->isFailure(); }
    const std::string& message() const { return state_->message(); }
    void setMessage(std::string message) const { state_->message_ = std::move(message); }
    const std::optional<Validation<A>>& value() const { return state_->outcome_; }

protected:
    template <class B>
    friend class Future;
    friend class Future<void>;
    explicit Promise(Ref<Future<A>> state) : state_(std::move(state)) {}
    explicit Promise(bool known) : Promise() { state_->known_ = known; }

    void complete(Validation<A> outcome) const {
        const auto held = state_;
        held->complete(std::move(outcome));
    }

    Ref<Future<A>> state_;
};

// What makes futures and joins them.
template <>
class Future<void> {
public:
    struct PredictionVerificationException : Error {
        PredictionVerificationException() : Error("Prediction Verification Failed") {}
    };

    template <class A>
    static Ref<Future<std::decay_t<A>>> success(A&& value) {
        return known<std::decay_t<A>>(std::forward<A>(value));
    }
    template <class A>
    static Ref<Future<A>> failure(Exception error) {
        return known<A>(std::move(error));
    }
    template <class A>
    static Ref<Future<A>> failure(const std::string& message) {
        return failure<A>(Exception(Error(message)));
    }

    // The future that `fn` returns, or a failed one with what it threw.
    template <class F>
    static auto exceptionToFailure(F fn) -> std::invoke_result_t<F&> {
        using A = typename std::invoke_result_t<F&>::element_type::Value;
        try {
            return fn();
        } catch (...) {
            return failure<A>(Exception::current());
        }
    }

    // Where these take a future, one with progress will do.
    template <class F>
    static auto asAny(const Ref<F>& future) {
        return future->map([](const typename F::Value& value) { return Value(value); });
    }

    // Fails with the first failure; succeeds with `combineFn` of all values once the last has come.
    template <class D, class F>
    static auto reduce(const std::vector<Ref<Future<D>>>& futures, F combineFn) {
        Promise<std::remove_cvref_t<std::invoke_result_t<F&, const std::vector<D>&>>> p;
        reduceInto(p, futures, std::move(combineFn));
        return p.future();
    }
    static Ref<Future<bool>> allTrue(const std::vector<Ref<Future<bool>>>& futures);

    // Every outcome in the order of the inputs; never fails.
    template <class A>
    static Ref<Future<std::vector<Validation<A>>>> batch(const std::vector<Ref<Future<A>>>& futures) {
        if (futures.empty()) return success(std::vector<Validation<A>>());
        struct State {
            std::vector<Validation<A>> outcomes;
            std::size_t left;
        };
        auto state = std::make_shared<State>(State{std::vector<Validation<A>>(futures.size()), futures.size()});
        Promise<std::vector<Validation<A>>> p;
        for (std::size_t i = 0; i < futures.size(); ++i)
            futures[i]->onComplete([state, p, i](const Validation<A>& outcome) {
                state->outcomes[i] = outcome;
                if (--state->left == 0) p.resolve(std::move(state->outcomes));
            });
        return p.future();
    }

    // Every value in the order of the inputs. Each is looked at once all before it have succeeded, so the lowest that
    // fails decides.
    template <class A>
    static Ref<Future<std::vector<A>>> sequence(std::vector<Ref<Future<A>>> futures) {
        auto state = std::make_shared<Collecting<A>>();
        state->futures = std::move(futures);
        const auto future = state->promise.future();
        Collecting<A>::collect(state);
        return future;
    }

    template <class FA, class FB, class A = typename FA::Value, class B = typename FB::Value>
    static Ref<Future<Pair<A, B>>> pipeWith(const Ref<FA>& a, const Ref<FB>& b) {
        Promise<Pair<A, B>> p;
        a->onSuccess([p, b](const A& first) {
            b->onSuccess([p, first](const B& second) { p.resolve(Pair<A, B>{first, second}); });
        });
        b->onFailure([p](const Exception& error) { p.reject(error); });
        a->onFailure([p](const Exception& error) { p.reject(error); });
        return p.future();
    }

    // Calls `prediction` at once and fails when `verification` finds that it was wrong.
    template <class F, class T = typename F::Value>
    static Ref<Future<T>> predict(const Ref<F>& f, const Procedure<>& prediction, Function<T, bool> verification) {
        Promise<T> p;
        prediction();
        f->onComplete([p, verification = std::move(verification)](const Validation<T>& outcome) {
            if (outcome.hasException() || verification(outcome.value())) return p.completeWith(outcome);
            p.reject(Exception(PredictionVerificationException()));
        });
        return p.future();
    }

    // A failure calls `fn`, whose future may save the result; the first error stays when that fails too.
    template <class F, class Recover, class T = typename F::Value>
    static Ref<Future<T>> recoverWith(const Ref<F>& f, Recover fn) {
        Promise<T> p;
        f->onComplete([p, fn = std::move(fn)](const Validation<T>& outcome) mutable {
            if (!outcome.hasException()) return p.completeWith(outcome);
            fn(outcome.exception())->onComplete([p, outcome](const Validation<T>& second) {
                p.completeWith(second.hasException() ? outcome : second);
            });
        });
        return p.future();
    }

    // Limits in game time. `f` itself when it is complete already.
    static const Ref<IScheduler>& scheduler();
    template <class F, class T = typename F::Value>
    static Ref<Future<T>> resolveAfter(const Ref<F>& f, float seconds) {
        return completeAfter<T>(f, seconds, [](const Promise<T>& p) { p.resolve(T{}); });
    }
    template <class F, class T = typename F::Value>
    static Ref<Future<T>> rejectAfter(const Ref<F>& f, float seconds) {
        return completeAfter<T>(f, seconds, [f, seconds](const Promise<T>& p) {
            if (!p.isCompleted()) p.reject(typeName(typeid(*f)) + " timeout after " + toText(seconds) + " seconds.");
        });
    }

private:
    template <class A>
    friend class FutureWithProgress;

    template <class E, class D, class F>
    static void reduceInto(const Promise<E>& p, const std::vector<Ref<Future<D>>>& futures, F combineFn) {
        struct State {  // holds values, not futures: those hold it
            std::vector<std::optional<D>> values;
            std::size_t left;
        };
        auto state = std::make_shared<State>(State{std::vector<std::optional<D>>(futures.size()), futures.size()});
        auto finish = [state, p, combineFn = std::move(combineFn)]() mutable {
            std::vector<D> values;
            for (auto& value : state->values) values.push_back(std::move(*value));
            p.resolve(combineFn(values));
        };
        if (futures.empty()) finish();
        for (std::size_t i = 0; i < futures.size(); ++i)
            futures[i]->onComplete([state, p, i, finish](const Validation<D>& outcome) mutable {
                if (outcome.hasException()) return p.reject(outcome.exception());
                state->values[i] = outcome.value();
                if (--state->left == 0) finish();
            });
    }

    template <class A>
    static Ref<Future<A>> known(Validation<A> outcome) {
        Promise<A> p(true);
        p.completeWith(outcome);
        return p.future();
    }

    template <class A>
    struct Collecting {
        std::vector<Ref<Future<A>>> futures;
        std::vector<A> values;
        Promise<std::vector<A>> promise{true};  // known for as long as those that it has looked at were

        static void collect(const std::shared_ptr<Collecting>& state) {
            // A loop over what is there; only a pending future makes it wait. That one holds this state, which
            // therefore lets go of it.
            while (state->values.size() < state->futures.size()) {
                const auto next = std::move(state->futures[state->values.size()]);
                state->promise.state_->known_ &= next->known_;
                if (!next->isCompleted())
                    return next->onComplete([state](const Validation<A>& outcome) {
                        if (state->add(outcome)) collect(state);
                    });
                if (!state->add(*next->outcome_)) return;
            }
            state->promise.resolve(std::move(state->values));
        }
        bool add(const Validation<A>& outcome) {
            outcome.hasException() ? promise.reject(outcome.exception()) : values.push_back(outcome.value());
            return !outcome.hasException();
        }
    };

    template <class T, class Proc>
    static Ref<Future<T>> completeAfter(const Ref<Future<T>>& f, float seconds, Proc proc) {
        if (f->isCompleted()) return f;
        Promise<T> p;
        scheduler()->addFrameTimeSchedule(seconds, [p, proc] { proc(p); });
        p.completeWithFuture(f);
        return p.future();
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
