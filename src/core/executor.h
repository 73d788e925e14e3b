#pragma once

#include <deque>
#include <mutex>
#include <thread>

#include "core/callback.h"

namespace TorqEngine {

// Callbacks that any thread may submit and one thread drains. No lock is held while one runs. What the draining thread
// submits meanwhile runs in the same drain; behind one that throws, the others stay first in line for the next.
class Executor {
public:
    void submit(Procedure<> task);
    void run();
    void clear();

private:
    std::mutex mutex_;
    std::deque<Procedure<>> submitted_, present_;
    std::thread::id runner_;
};

}  // namespace TorqEngine
