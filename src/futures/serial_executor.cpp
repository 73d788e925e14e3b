/*
 * Queues tasks under a mutex and runs them in batches on the calling thread, with the lock
 * released while a task runs so that the task may itself submit.
 */
#include "futures/serial_executor.h"

#include <limits>

namespace TorqEngine {

void SerialExecutor::submit(Procedure<> task) {
    const std::lock_guard lock(mutex_);
    tasks_.push_back(std::move(task));
}

void SerialExecutor::run() {
    while (doRun()) {
    }
}

bool SerialExecutor::doRun() { return runAtMost(std::numeric_limits<int>::max()) > 0; }

int SerialExecutor::runAtMost(int count) {
    std::deque<Procedure<>> batch;
    {
        const std::lock_guard lock(mutex_);
        for (; count > 0 && !tasks_.empty(); --count) {
            batch.push_back(std::move(tasks_.front()));
            tasks_.pop_front();
        }
    }
    const int taken = static_cast<int>(batch.size());
    try {
        while (!batch.empty()) {
            const auto task = std::move(batch.front());
            batch.pop_front();
            task();
        }
    } catch (...) {
        // With tasks 1 to 4 taken and 2 throwing, 3 and 4 go back ahead of whatever was submitted
        // meanwhile, while 2 is gone.
        const std::lock_guard lock(mutex_);
        tasks_.insert(tasks_.begin(), batch.begin(), batch.end());
        throw;
    }
    return taken;
}

}  // namespace TorqEngine
