#pragma once

#include <deque>
#include <mutex>

#include "futures/future.h"

namespace TorqEngine {
inline namespace concurrent {

// Takes tasks from any thread, to run them one after the other elsewhere.
class ISerialExecutor : public Object {
public:
    virtual void submit(Procedure<> task) = 0;
    // A callback for any thread: `handler` gets its values as tasks.
    template <class A>
    Procedure<A> handleWith(Procedure<A> handler) {
        return [executor = refTo(this), handler = std::move(handler)](const A& value) {
            executor->submit([handler, value] { handler(value); });
        };
    }
};

// Runs its tasks in their order when one thread asks for it, in batches: what a task submits waits for the next batch.
// A task's error reaches whoever runs them; those behind it stay first in line. `Executor` is the one without batches.
class SerialExecutor final : public ISerialExecutor {
public:
    void submit(Procedure<> task) override;
    void run();                // until nothing is left
    bool doRun();              // one batch; false when there was nothing
    int runAtMost(int count);  // returns how many it ran

private:
    std::mutex mutex_;
    std::deque<Procedure<>> tasks_;
};

class SerialExecutorExtension {
public:
    // The future of what `fn` returns, or throws, once it has run. Futures belong to the main thread, so that one must
    // run the tasks.
    template <class F>
    static auto submit(ISerialExecutor& self, F fn) {
        using T = std::remove_cvref_t<std::invoke_result_t<F&>>;
        const Promise<T> p;
        self.submit([p, fn = std::move(fn)]() mutable { p.completeWith(Validation<T>(fn)); });
        return p.future();
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
