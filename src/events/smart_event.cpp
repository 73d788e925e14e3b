/*
 * Keeps an event's listeners in order of registration and puts off what would disturb a firing
 * under way. Meanwhile new listeners wait in `joining`, removed ones in `gone` and nested firings
 * in `waiting`; `unfinished` tells `SmartEvent::deliver` to call `finish`, which settles them.
 * Handle and event share a `Listener`, and its `event` pointer is cleared when the event lets go,
 * so either may go first.
 */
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
        // The listener stays in the list, marked as over, until `finish` or a later `join` sweeps
        // it out.
        event->unfinished = true;
        if (event->firing) return;  // its own call may be running: the firing lets go of it
        event = nullptr;
    }
    // Both are moved out first, so the listener is already empty if their destructors lead back
    // here. The callback is destroyed before the source, which may own the event.
    const auto last = std::move(source);
    const auto released = std::exchange(callback, {});
}

void EventCore::forget(const Listeners& ending) {
    for (const auto& listener : ending) listener->event = nullptr;
}

Ref<Registration> EventCore::add(std::shared_ptr<const Object> source, AnyCallback callback, void (*callOnce)()) {
    assertMainThread();
    const auto listener = std::make_shared<Listener>();
    listener->callback = std::move(callback);
    // The body has a bare pointer to the listener that owns it; a shared one would make a cycle.
    if (callOnce) listener->callback = {new OnceBody(std::move(listener->callback), listener.get()), callOnce};
    listener->source = std::move(source);
    listener->number = ++registrations_;
    Ref<Registration> handle = std::make_shared<Handle>(listener);
    if (firing) {
        LogUtil::logWarning("Registration during event firing - Queuing Registration");
        aside().joining.push_back(listener);
        unfinished = true;
    } else {
        join(listener);
    }
    return handle;
}

void EventCore::join(std::shared_ptr<Listener> listener) {
    if (listeners.size() == listeners.capacity())  // ended ones must not pile up in an event that never fires
        std::erase_if(listeners, [](const auto& there) { return there->over; });
    listener->event = this;
    listeners.push_back(std::move(listener));
}

// Nobody is called any more, by the firing under way either.
void EventCore::takeAll() {
    reach = 0;
    // The firing loop has only a reference to the listener it is calling, so `gone` must keep it
    // alive until `finish`.
    auto& gone = aside().gone;
    gone.insert(gone.end(), std::make_move_iterator(listeners.begin()), std::make_move_iterator(listeners.end()));
    listeners.clear();
    unfinished = true;
    const auto joining = std::exchange(aside_->joining, {});
    const auto waiting = std::exchange(aside_->waiting, {});
}

void EventCore::clear() {
    const boost::intrusive_ptr<EventCore> pin(this);  // the last listener may hold the event's owner
    Listeners all = listeners;
    if (aside_) all.insert(all.end(), aside_->joining.begin(), aside_->joining.end());
    takeAll();
    for (auto listener = all.rbegin(); listener != all.rend(); ++listener) (*listener)->end();
    if (!firing && aside_) aside_->gone.clear();
}

void EventCore::close() {
    // Waiting firings hold a pointer to the event that is ending, so they must be dropped before
    // the loop in `finish` reaches them.
    if (firing || (aside_ && aside_->draining)) takeAll();
}

void EventCore::fireLater(std::function<void()> firing, std::initializer_list<std::string> values) {
    std::string text;
    for (const std::string& value : values) text += (text.empty() ? "" : ", ") + value;
    aside().waiting.push_back(std::move(firing));
    unfinished = true;
    LogUtil::logWarning("WARNING: Recursive call of SmartEvent.fire() is not recommended - Value: " + text);
}

// Numbers rise along the list, so the first larger one ends the count: for listeners 1, 3 and 5,
// `number` 3 gives 2.
std::size_t EventCore::countUntil(std::uint64_t number) const {
    const auto end = std::find_if(listeners.begin(), listeners.end(),
                                  [number](const auto& listener) { return listener->number > number; });
    return static_cast<std::size_t>(end - listeners.begin());
}

void EventCore::failed() {
    aside().failures.collect();
    unfinished = true;
}

void EventCore::finish() {
    // Still firing, so that nothing can fail while listeners are let go of: what their data's destructors fire waits.
    while (std::exchange(unfinished, false)) {
        Listeners gone, joining;
        if (aside_) gone = std::exchange(aside_->gone, {}), joining = std::exchange(aside_->joining, {});
        // Stable, since the list's order is the order of calls and `countUntil` needs rising
        // numbers.
        const auto over =
            std::stable_partition(listeners.begin(), listeners.end(), [](const auto& l) { return !l->over; });
        gone.insert(gone.end(), std::make_move_iterator(over), std::make_move_iterator(listeners.end()));
        listeners.erase(over, listeners.end());
        for (auto& listener : joining)
            if (!listener->over) join(std::move(listener));
        for (const auto& listener : gone) {
            // Cleared first, because `end` releases nothing while the event it points to is
            // firing.
            listener->event = nullptr;
            if (listener->over) listener->end();
        }
    }
    firing = false;
    if (!aside_) return;
    // The loop above has lowered the flag. It is raised again before `rethrow` can leave, so that
    // the next firing comes back here and runs those that wait.
    unfinished = !aside_->waiting.empty();
    aside_->failures.rethrow();
    if (aside_->draining) return;  // the firing that waited goes back to the loop that began it

    struct Drain {
        EventCore& event;
        // Runs also when `next` throws: remaining firings are kept for a later `finish`, and with
        // none left the extra storage is freed.
        ~Drain() {
            event.aside_->draining = false;
            event.unfinished = !event.aside_->waiting.empty();
            if (!event.unfinished) event.aside_ = {};
        }
    } drain{*this};
    aside_->draining = true;
    while (!aside_->waiting.empty()) {
        // Taken out before the call, since the firing may append to the list or empty it by ending
        // the event.
        const auto next = std::move(aside_->waiting.front());
        aside_->waiting.pop_front();
        next();
    }
}

}  // namespace detail
}  // namespace TorqEngine
