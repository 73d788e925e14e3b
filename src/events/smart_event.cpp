#include "events/smart_event.h"

#include <algorithm>

#include "core/log_util.h"

namespace TorqEngine {
namespace detail {
namespace {

struct Handle final : Registration {
    explicit Handle(std::shared_ptr<Listener> listener) : listener(std::move(listener)) {}
    ~Handle() override { listener->end(); }
    void unregister() override { listener->end(); }

    std::shared_ptr<Listener> listener;
};

}  // namespace

void Listener::end() noexcept {
    over = true;
    if (event) {
        event->unfinished_ = true;
        if (event->firing_) return;  // its own call may be running: the firing lets go of it
        event = nullptr;
    }
    const auto last = std::move(source);
    const auto released = std::exchange(callback, {});
}

EventCore::~EventCore() {
    for (const auto& listener : listeners_) listener->event = nullptr;
}

Ref<Registration> EventCore::add(AnyCallback callback, void (*callOnce)()) {
    const auto listener = std::make_shared<Listener>();
    listener->callback = std::move(callback);
    if (callOnce) listener->callback = {new OnceBody(std::move(listener->callback), listener.get()), callOnce};
    if (owner_) listener->source = owner_->weak_from_this().lock();
    Ref<Registration> handle = std::make_shared<Handle>(listener);
    if (firing_) {
        LogUtil::logWarning("Registration during event firing - Queuing Registration");
        later([this, listener] {
            if (!listener->over) join(listener);
        });
        return handle;
    }
    join(listener);
    return handle;
}

void EventCore::join(std::shared_ptr<Listener> listener) {
    if (listeners_.size() == listeners_.capacity())  // ended ones must not pile up in an event that never fires
        std::erase_if(listeners_, [](const auto& there) { return there->over; });
    listener->event = this;
    listeners_.push_back(std::move(listener));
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
    unfinished_ = true;
}

void EventCore::fireLater(std::function<void()> firing, std::initializer_list<std::string> values) {
    std::string text;
    for (const std::string& value : values) text += (text.empty() ? "" : ", ") + value;
    later(std::move(firing));
    LogUtil::logWarning("WARNING: Recursive call of SmartEvent.fire() is not recommended - Value: " + text);
}

void EventCore::failed() {
    failures_.collect();
    unfinished_ = true;
}

void EventCore::finish() {
    const auto pin = owner_ ? owner_->weak_from_this().lock() : nullptr;
    Listeners gone = std::exchange(cleared_, {});
    const auto over =
        std::stable_partition(listeners_.begin(), listeners_.end(), [](const auto& l) { return !l->over; });
    gone.insert(gone.end(), std::make_move_iterator(over), std::make_move_iterator(listeners_.end()));
    listeners_.erase(over, listeners_.end());
    unfinished_ = hasDeferred();  // which waits for the next firing that succeeds, if this one has not
    for (const auto& listener : gone) listener->event = nullptr;
    for (const auto& listener : gone) listener->end();
    failures_.rethrow();
    while (hasDeferred()) {
        const auto action = std::move(deferred_->front());
        deferred_->pop_front();
        action();
    }
}

}  // namespace detail
}  // namespace TorqEngine
