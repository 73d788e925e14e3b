#include "events/smart_event.h"

#include <algorithm>

#include "core/log_util.h"

namespace TorqEngine {
namespace detail {
namespace {

struct Handle final : Registration {
    explicit Handle(std::shared_ptr<ListenerBase> listener) : listener(std::move(listener)) {}
    ~Handle() override { listener->end(); }
    void unregister() override { listener->end(); }

    std::shared_ptr<ListenerBase> listener;
};

// Listeners that have left their event. Letting them go may end the event's owner, and the event with it.
struct Gone {
    std::vector<std::shared_ptr<ListenerBase>> listeners;
    ~Gone() {
        for (const auto& listener : listeners) {
            listener->running = false;
            listener->end();
        }
    }
};

}  // namespace

void ListenerBase::end() noexcept {
    over = true;
    if (running) return;  // the firing lets go of it
    const auto last = std::move(source);
    drop();
}

EventCore::~EventCore() = default;

Ref<Registration> EventCore::add(std::shared_ptr<ListenerBase> listener) {
    if (owner_) listener->source = owner_->weak_from_this().lock();
    Ref<Registration> handle = std::make_shared<Handle>(listener);
    if (firing_) {
        LogUtil::logWarning("Registration during event firing - Queuing Registration");
        later([this, listener = std::move(listener)] { listeners_.push_back(listener); });
        return handle;
    }
    if (listeners_.size() == listeners_.capacity())  // ended ones must not pile up in an event that never fires
        std::erase_if(listeners_, [](const auto& there) { return there->over; });
    listeners_.push_back(std::move(listener));
    return handle;
}

void EventCore::clearListeners() {
    const auto pin = owner_ ? owner_->weak_from_this().lock() : nullptr;
    const Listeners taken = std::exchange(listeners_, {});
    for (auto listener = taken.rbegin(); listener != taken.rend(); ++listener) (*listener)->end();
    if (firing_) cleared_.insert(cleared_.end(), taken.begin(), taken.end());
    if (deferred_) deferred_->clear();
}

void EventCore::later(std::function<void()> action) {
    if (!deferred_) deferred_ = std::make_unique<std::deque<std::function<void()>>>();
    deferred_->push_back(std::move(action));
}

void EventCore::fireLater(std::function<void()> firing, const std::string& value) {
    later(std::move(firing));
    LogUtil::logWarning("WARNING: Recursive call of SmartEvent.fire() is not recommended - Value: " + value);
}

void EventCore::finish(bool ended, Failures failures) {
    const auto pin = owner_ ? owner_->weak_from_this().lock() : nullptr;
    Gone gone;
    if (ended) {
        gone.listeners = std::exchange(cleared_, {});
        const auto over = std::stable_partition(listeners_.begin(), listeners_.end(), [](const auto& l) { return !l->over; });
        gone.listeners.insert(gone.listeners.end(), std::make_move_iterator(over), std::make_move_iterator(listeners_.end()));
        listeners_.erase(over, listeners_.end());
    }
    failures.rethrow();
    while (hasDeferred()) {
        const auto action = std::move(deferred_->front());
        deferred_->pop_front();
        action();
    }
}

}  // namespace detail
}  // namespace TorqEngine
