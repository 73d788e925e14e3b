#pragma once

#include <functional>

#include "engine/scene.h"
#include "futures/future.h"

namespace TorqStage {

using namespace TorqEngine;

// The way back to the main thread: what any thread submits runs among the arrivals of the next frame. Made once at
// start-up; before that a submit fails.
class MainThreadExecutor : public Object {
public:
    static void create();
    static const Ref<MainThreadExecutor>& instance();
    void submit(Procedure<> procedure);
};

// Asks for another attempt of a routine, so many seconds after this one has ended.
class RetrySupport {
public:
    virtual ~RetrySupport() = default;
    virtual void requestRetry(float after) = 0;
};

// The host of the engine routines that plain objects start. Survives scene loads.
class RoutineExecutor final : public engine::Component {
public:
    static engine::Link<RoutineExecutor> instance();  // none outside of a running game

    void execute(engine::Routine task) { run(std::move(task)); }
    void execute(engine::Routine task, Procedure<> onComplete);
    // Calls back in a later step, once the operation is done.
    void execute(const Ref<engine::Operation>& wait, Procedure<> onComplete);
    // `task` builds the routine of each attempt.
    using Attempt = std::function<engine::Routine(const std::shared_ptr<RetrySupport>&)>;
    void executeWithRetry(Attempt task);
};

class ThreadUtil {
public:
    // On a new thread; what it throws is logged on the main thread.
    static void executeInThread(std::function<void()> action);
    // Completes on the main thread, since futures know no locks: true, or what the action threw.
    static Ref<Future<bool>> executeInThreadWithFuture(std::function<void()> action);
    static void executeInMainThread(Procedure<> procedure);
    // The same outcome, arriving with the next tasks of the main thread.
    template <class T>
    static Ref<Future<T>> currentThreadResolve(const Ref<Future<T>>& f) {
        const Promise<T> p;
        f->onFailure([p](const Exception& error) { executeInMainThread([p, error] { p.reject(error); }); });
        f->onSuccess([p](const T& value) { executeInMainThread([p, value] { p.resolve(value); }); });
        return p.future();
    }
};

}  // namespace TorqStage
