#pragma once

#include <deque>
#include <functional>
#include <initializer_list>
#include <memory>
#include <vector>

#include "core/callback.h"
#include "core/text.h"
#include "events/failures.h"
#include "events/registration.h"

namespace TorqEngine {
inline namespace concurrent {

// What subscribers see of an event. The handle is the subscription: hold it for as long as you want to be called.
template <class... A>
class Event {
public:
    virtual ~Event() = default;
    [[nodiscard]] virtual Ref<Registration> register_(Procedure<A...> callback) = 0;
    [[nodiscard]] virtual Ref<Registration> registerOnce(Procedure<A...> callback) = 0;
    virtual void clear() = 0;
};

}  // namespace concurrent

namespace detail {

class EventCore;

// What an event and a handle share. Only the handle can keep it going; `source` keeps the event's owner alive for it.
struct Listener {
    void end() noexcept;

    AnyCallback callback;
    std::shared_ptr<const Object> source;
    EventCore* event = nullptr;  // while it is in the event's list
    bool over = false;
};

// The callback of a listener that ends with its first call that returns normally.
struct OnceBody final : CallableBody {
    OnceBody(AnyCallback callback, Listener* listener) : callback(std::move(callback)), listener(listener) {}
    AnyCallback callback;
    Listener* listener;
};

// The part of an event that doesn't depend on its arguments: the list of listeners and what waits for a firing's end.
class EventCore {
public:
    explicit EventCore(const Object* owner) : owner_(owner) {}
    EventCore(const EventCore&) = delete;
    EventCore& operator=(const EventCore&) = delete;
    ~EventCore();

protected:
    using Listeners = std::vector<std::shared_ptr<Listener>>;

    // `callOnce` is how to call a `OnceBody`, for a listener that is to have one.
    Ref<Registration> add(AnyCallback callback, void (*callOnce)() = nullptr);
    void join(std::shared_ptr<Listener> listener);
    void clearListeners();
    void fireLater(std::function<void()> firing, std::initializer_list<std::string> values);
    // In a catch block: a listener has failed.
    void failed();
    // After a firing's last call: lets go of listeners that have ended, then throws what the others threw or runs what
    // has been deferred.
    void finish();

    Listeners listeners_;
    bool firing_ = false;
    bool unfinished_ = false;  // there may be something for `finish` to do

private:
    friend struct Listener;

    void later(std::function<void()> action);
    bool hasDeferred() const { return deferred_ && !deferred_->empty(); }

    const Object* owner_;
    Failures failures_;
    Listeners cleared_;  // by a `clear` in mid-fire: their callbacks may still be running
    std::unique_ptr<std::deque<std::function<void()>>> deferred_;
};

// What a deferred firing carries: a copy of the value, and of the object behind it where that offers `clone()`.
template <class T>
T carried(const T& value) {
    if constexpr (requires { T(value->clone()); })
        return value ? T(value->clone()) : value;
    else
        return value;
}

}  // namespace detail

inline namespace concurrent {
// An event: calls everybody who registered, in that order. It never keeps a listener alive, nor its own owner; a held
// handle keeps the owner alive. A listener that throws does not stop the others. What is registered or fired while the
// event is firing waits until that firing has ended.
template <class... A>
class SmartEvent final : public Event<A...>, private detail::EventCore {
public:
    SmartEvent() : EventCore(nullptr) {}
    // `owner` is the object that this event is a member of.
    explicit SmartEvent(const Object* owner) : EventCore(owner) {}

    [[nodiscard]] Ref<Registration> register_(Procedure<A...> callback) override {
        return add(called(std::move(callback)));
    }

    // Called until the first call that returns normally.
    [[nodiscard]] Ref<Registration> registerOnce(Procedure<A...> callback) override {
        void (*const call)(detail::CallableBody*, const A&...) = [](detail::CallableBody* body, const A&... values) {
            const auto& once = static_cast<const detail::OnceBody&>(*body);
            Procedure<A...>::call(once.callback, values...);
            once.listener->end();
        };
        return add(called(std::move(callback)), reinterpret_cast<void (*)()>(call));
    }

    void fire(const A&... values) {
        // Without listeners there may still be some that wait to join, since the last firing failed.
        if (!listeners_.empty() || (unfinished_ && !firing_)) deliver(values...);
    }

    void clear() override { clearListeners(); }

private:
    void deliver(const A&... values) {
        if (firing_)
            return fireLater([this, ... copies = detail::carried(values)] { fire(copies...); }, {toText(values)...});
        firing_ = true;
        for (std::size_t i = 0; i < listeners_.size(); ++i) {
            const detail::Listener& listener = *listeners_[i];
            if (listener.over) continue;
            try {
                Procedure<A...>::call(listener.callback, values...);
            } catch (...) {
                failed();
            }
        }
        firing_ = false;
        if (unfinished_) finish();
    }

    // An absent callback does nothing where there is one argument at most; with more it fails at each firing.
    static detail::AnyCallback called(Procedure<A...> callback) {
        if constexpr (sizeof...(A) <= 1)
            if (!callback) callback = [](const A&...) {};
        return std::move(callback).release();
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
