#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <tuple>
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
struct ListenerBase {
    virtual ~ListenerBase() = default;
    virtual void drop() noexcept = 0;  // releases the callback
    void end() noexcept;

    std::shared_ptr<const Object> source;
    EventCore* event = nullptr;  // while it is in the event's list
    bool over = false;
};

template <class... A>
struct Listener final : ListenerBase {
    void drop() noexcept override { callback = {}; }
    Procedure<A...> callback;
};

// The part of an event that doesn't depend on its arguments: the list of listeners and what waits for a firing's end.
class EventCore {
public:
    explicit EventCore(const Object* owner) : owner_(owner) {}
    EventCore(const EventCore&) = delete;
    EventCore& operator=(const EventCore&) = delete;
    ~EventCore();

protected:
    using Listeners = std::vector<std::shared_ptr<ListenerBase>>;

    Ref<Registration> add(std::shared_ptr<ListenerBase> listener);
    void join(std::shared_ptr<ListenerBase> listener);
    void clearListeners();
    void fireLater(std::function<void()> firing, const std::string& value);
    bool hasDeferred() const { return deferred_ && !deferred_->empty(); }
    // After a firing's last call: lets go of listeners that have ended, then throws what the others threw or runs what
    // has been deferred.
    void finish(Failures& failures);

    Listeners listeners_;
    bool firing_ = false;
    bool ended_ = false;  // some of the listeners have

private:
    friend struct ListenerBase;

    void later(std::function<void()> action);

    const Object* owner_;
    Listeners cleared_;  // by a `clear` in mid-fire: their callbacks may still be running
    std::unique_ptr<std::deque<std::function<void()>>> deferred_;
};

// What a deferred firing carries: a copy of the value, and of the object behind it where that offers `Clone()`.
template <class T>
T carried(const T& value) {
    if constexpr (requires { T(value->Clone()); })
        return value ? T(value->Clone()) : value;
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
    using Listener = detail::Listener<A...>;

public:
    SmartEvent() : EventCore(nullptr) {}
    // `owner` is the object that this event is a member of.
    explicit SmartEvent(const Object* owner) : EventCore(owner) {}

    [[nodiscard]] Ref<Registration> register_(Procedure<A...> callback) override {
        auto listener = std::make_shared<Listener>();
        listener->callback = called(std::move(callback));
        return add(std::move(listener));
    }

    // Called until the first call that returns normally.
    [[nodiscard]] Ref<Registration> registerOnce(Procedure<A...> callback) override {
        auto listener = std::make_shared<Listener>();
        listener->callback = [callback = called(std::move(callback)), self = listener.get()](const A&... values) {
            callback(values...);
            self->end();
        };
        return add(std::move(listener));
    }

    void fire(const A&... values) {
        if (listeners_.empty()) return;
        if (firing_) {
            fireLater(
                [this, copy = std::tuple<A...>(detail::carried(values)...)] {
                    std::apply([this](const A&... later) { fire(later...); }, copy);
                },
                described(values...));
            return;
        }
        firing_ = true;
        Failures failures;
        for (std::size_t i = 0; i < listeners_.size(); ++i) {
            const auto& listener = static_cast<const Listener&>(*listeners_[i]);
            if (listener.over) continue;
            try {
                listener.callback(values...);
            } catch (...) {
                failures.collect();
            }
        }
        firing_ = false;
        if (ended_ || failures || hasDeferred()) finish(failures);
    }

    void clear() override { clearListeners(); }

private:
    // An absent callback does nothing where there is one argument at most; with more it fails at each firing.
    static Procedure<A...> called(Procedure<A...> callback) {
        if (callback || sizeof...(A) > 1) return callback;
        return [](const A&...) {};
    }
    static std::string described(const A&... values) {
        std::string text;
        ((text += (text.empty() ? "" : ", ") + toText(values)), ...);
        return text;
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
