#include "host/executor.h"

#include <thread>

#include "core/process_wide.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace TorqStage {
namespace {

ProcessWide<Ref<MainThreadExecutor>> mainThread;
engine::Link<RoutineExecutor> routines;

engine::Routine withCallback(engine::Routine task, Procedure<> onComplete) {
    // Its waits are passed on as they are.
    while (task.advance()) co_yield task.wait();
    onComplete();
}

engine::Routine waitFor(Ref<engine::Operation> operation) { co_yield engine::Wait::on(operation); }

struct RetrySupportImpl final : RetrySupport {
    void requestRetry(float after) override {
        needRetry = true;
        retryWaitInterval = after;
    }
    bool needRetry = false;
    float retryWaitInterval = 0;
};

engine::Routine retrySupported(RoutineExecutor::Attempt task) {
    while (true) {
        const auto support = std::make_shared<RetrySupportImpl>();
        engine::Routine attempt = task(support);
        while (attempt.advance()) co_yield attempt.wait();
        if (!support->needRetry) co_return;
        const float interval = support->retryWaitInterval;
        co_yield engine::Wait::seconds(interval);
    }
}

}  // namespace

void MainThreadExecutor::create() {
    if (!*mainThread) *mainThread = std::make_shared<MainThreadExecutor>();
}

const Ref<MainThreadExecutor>& MainThreadExecutor::instance() { return *mainThread; }
void MainThreadExecutor::submit(Procedure<> procedure) { engine::Engine::post(std::move(procedure)); }

engine::Link<RoutineExecutor> RoutineExecutor::instance() {
    if (!routines && engine::Engine::isPlaying()) {
        const auto object = engine::Scene::create("RoutineExecutor");
        engine::Scene::keep(object);
        routines = object->add<RoutineExecutor>();
    }
    return routines;
}

void RoutineExecutor::execute(engine::Routine task, Procedure<> onComplete) {
    run(withCallback(std::move(task), std::move(onComplete)));
}
void RoutineExecutor::execute(const Ref<engine::Operation>& wait, Procedure<> onComplete) {
    execute(waitFor(wait), std::move(onComplete));
}
void RoutineExecutor::executeWithRetry(Attempt task) { run(retrySupported(std::move(task))); }

void ThreadUtil::executeInThread(std::function<void()> action) {
    std::thread([action = std::move(action)] {
        try {
            action();
        } catch (...) {
            executeInMainThread([error = Exception::current()] { engine::Log::exception(error); });
        }
    }).detach();
}

Ref<Future<bool>> ThreadUtil::executeInThreadWithFuture(std::function<void()> action) {
    const Promise<bool> p;
    executeInThread([p, action = std::move(action)] {
        const Validation<bool> outcome([&] { return action(), true; });
        executeInMainThread([p, outcome] { p.completeWith(outcome); });
        if (outcome.hasException()) outcome.exception().rethrow();
    });
    return p.future();
}

void ThreadUtil::executeInMainThread(Procedure<> procedure) {
    MainThreadExecutor::instance()->submit(std::move(procedure));
}

}  // namespace TorqStage
