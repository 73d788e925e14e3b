#pragma once

#include <functional>
#include <vector>

#include "events/failures.h"

namespace TorqEngine {
inline namespace observable {

// Steps that run one after the other, never inside each other: what comes up during a step waits for its end, also when
// somebody has failed.
class Turns {
public:
    Turns() = default;
    Turns(const Turns&) = delete;
    Turns& operator=(const Turns&) = delete;
    ~Turns() {
        if (running_) running_->over = true;
    }

    bool running() const { return running_ != nullptr; }
    void wait(std::function<void()> step) { running_->waiting.push_back(std::move(step)); }

    // Runs a step and all that have waited for it, then throws what failed. During another step it is a part of that.
    template <class Step>
    [[gnu::always_inline]] void run(const Step& step) {
        if (running_) return step();
        Running now;
        running_ = &now;
        now.failures.attempt(step);
        if (!now.waiting.empty()) now.runWaiting();
        if (!now.over) running_ = nullptr;
        if (now.failures) now.failures.rethrow();
    }

private:
    struct Running {
        void runWaiting();

        std::vector<std::function<void()>> waiting;
        Failures failures;
        bool over = false;  // a step has ended their owner: the rest is dropped
    };

    Running* running_ = nullptr;
};

}  // namespace observable
}  // namespace TorqEngine
