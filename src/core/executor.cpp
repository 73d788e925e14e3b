#include "core/executor.h"

namespace TorqEngine {

void Executor::submit(Procedure<> task) {
    const std::lock_guard lock(mutex_);
    (runner_ == std::this_thread::get_id() ? present_ : submitted_).push_back(std::move(task));
}

void Executor::run() {
    std::unique_lock lock(mutex_);
    present_.insert(present_.end(), std::make_move_iterator(submitted_.begin()),
                    std::make_move_iterator(submitted_.end()));
    submitted_.clear();
    runner_ = std::this_thread::get_id();
    struct End {
        Executor& executor;
        std::unique_lock<std::mutex>& lock;
        ~End() {
            if (!lock.owns_lock()) lock.lock();
            executor.runner_ = {};
        }
    } end{*this, lock};
    while (!present_.empty()) {
        {
            const auto task = std::move(present_.front());
            present_.pop_front();
            lock.unlock();
            task();
        }  // what it held may submit something when it ends
        lock.lock();
    }
}

void Executor::clear() {
    std::deque<Procedure<>> submitted, present;  // end without the lock
    const std::lock_guard lock(mutex_);
    submitted.swap(submitted_);
    present.swap(present_);
}

}  // namespace TorqEngine
