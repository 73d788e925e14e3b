#pragma once

#include <boost/smart_ptr/intrusive_ptr.hpp>
#include <boost/smart_ptr/intrusive_ref_counter.hpp>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <list>
#include <memory>
#include <vector>

#include "core/callback.h"
#include "core/main_thread.h"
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
    // The handle also keeps the event's owner alive.
    [[nodiscard]] virtual Ref<Registration> register_(Procedure<A...> callback) = 0;
    [[nodiscard]] virtual Ref<Registration> registerOnce(Procedure<A...> callback) = 0;
    // For a subscriber that the event's owner holds itself, or is: this handle doesn't keep the owner alive, or the two
    // would keep each other for ever.
    [[nodiscard]] virtual Ref<Registration> registerWithin(Procedure<A...> callback) = 0;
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
    EventCore* event = nullptr;  // while the event knows it
    std::uint64_t number = 0;    // counts the event's registrations
    bool over = false;
};

// The callback of a listener that ends with its first call that returns normally.
struct OnceBody final : CallableBody {
    OnceBody(AnyCallback callback, Listener* listener) : callback(std::move(callback)), listener(listener) {}
    AnyCallback callback;
    Listener* listener;
};

// The listeners of one event. It is made for the first one, and a firing holds it: a listener may end the event that
// calls it. There are tens of thousands, so what few firings need is made for them.
class EventCore : public boost::intrusive_ref_counter<EventCore, boost::thread_unsafe_counter> {
public:
    ~EventCore() { forget(listeners); }

    // `callOnce` is how to call a `OnceBody`, for a listener that is to have one.
    Ref<Registration> add(std::shared_ptr<const Object> source, AnyCallback callback, void (*callOnce)() = nullptr);
    void clear();
    // The event itself has ended.
    void close();

    void fireLater(std::function<void()> firing, std::initializer_list<std::string> values);
    // How many of the listeners had registered when `number` was the last.
    std::size_t countUntil(std::uint64_t number) const;
    std::uint64_t lastNumber() const { return registrations_; }

    // In a catch block: a listener has failed.
    void failed();
    // Ends a firing: lets go of listeners that have ended and lets new ones in, then throws what failed or runs the
    // firings that have waited.
    void finish();

    std::uint32_t reach = 0;  // how many of the listeners the firing under way calls
    std::vector<std::shared_ptr<Listener>> listeners;
    bool firing = false;
    bool unfinished = false;  // there may be something for `finish` to do

private:
    using Listeners = std::vector<std::shared_ptr<Listener>>;

    // What waits for the end of a firing.
    struct Aside {
        ~Aside() { forget(gone); }

        Failures failures;
        Listeners gone;     // taken out in mid-fire: their callbacks may still be running
        Listeners joining;  // registered in mid-fire
        std::list<std::function<void()>> waiting;
        bool draining = false;
    };

    Aside& aside() {
        if (!aside_) aside_ = std::make_unique<Aside>();
        return *aside_;
    }
    static void forget(const Listeners& ending);  // their handles may outlive the event
    void join(std::shared_ptr<Listener> listener);
    void takeAll();

    std::unique_ptr<Aside> aside_;
    std::uint64_t registrations_ = 0;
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
// event is firing waits until that firing has ended; a firing that waits also waits out those in which somebody failed.
template <class... A>
class SmartEvent final : public Event<A...> {
public:
    SmartEvent() = default;
    // `owner` is the object that this event is a member of.
    explicit SmartEvent(const Object* owner) : owner_(owner) {}
    SmartEvent(const SmartEvent&) = delete;
    SmartEvent& operator=(const SmartEvent&) = delete;
    ~SmartEvent() override {
        if (core_) core_->close();
    }

    [[nodiscard]] Ref<Registration> register_(Procedure<A...> callback) override {
        return core().add(owner(), called(std::move(callback)));
    }
    // Called until the first call that returns normally.
    [[nodiscard]] Ref<Registration> registerOnce(Procedure<A...> callback) override {
        void (*const call)(detail::CallableBody*, const A&...) = [](detail::CallableBody* body, const A&... values) {
            const auto& once = static_cast<const detail::OnceBody&>(*body);
            Procedure<A...>::call(once.callback, values...);
            once.listener->end();
        };
        return core().add(owner(), called(std::move(callback)), reinterpret_cast<void (*)()>(call));
    }
    [[nodiscard]] Ref<Registration> registerWithin(Procedure<A...> callback) override {
        return core().add(nullptr, called(std::move(callback)));
    }

    void fire(const A&... values) {
        assertMainThread();
        if (core_ && !core_->listeners.empty()) deliver(core_->listeners.size(), values...);
    }

    // For what is told later than it happens: whoever has registered since then has seen it already. `registrations`
    // counts all that there have ever been, and `fireAmong` calls the first so many.
    std::uint64_t registrations() const { return core_ ? core_->lastNumber() : 0; }
    void fireAmong(std::uint64_t registrations, const A&... values) {
        if (core_) deliver(core_->countUntil(registrations), values...);
    }

    void clear() override {
        if (core_) core_->clear();
    }

private:
    void deliver(std::size_t reach, const A&... values) {
        if (core_->firing) {
            return core_->fireLater(
                [this, until = registrations(), ... copies = detail::carried(values)] { fireAmong(until, copies...); },
                {toText(values)...});
        }
        const boost::intrusive_ptr<detail::EventCore> core = core_;
        core->firing = true;
        core->reach = static_cast<std::uint32_t>(reach);
        for (std::size_t i = 0; i < core->reach; ++i) {
            const detail::Listener& listener = *core->listeners[i];
            if (listener.over) continue;
            try {
                Procedure<A...>::call(listener.callback, values...);
            } catch (...) {
                core->failed();
            }
        }
        if (core->unfinished) return core->finish();
        core->firing = false;
    }

    // An absent callback does nothing where there is one argument at most; with more it fails at each firing.
    static detail::AnyCallback called(Procedure<A...> callback) {
        if constexpr (sizeof...(A) <= 1)
            if (!callback) callback = [](const A&...) {};
        return std::move(callback).release();
    }
    detail::EventCore& core() {
        if (!core_) core_.reset(new detail::EventCore);
        return *core_;
    }
    std::shared_ptr<const Object> owner() const { return owner_ ? owner_->weak_from_this().lock() : nullptr; }

    const Object* owner_ = nullptr;
    boost::intrusive_ptr<detail::EventCore> core_;
};

}  // namespace concurrent
}  // namespace TorqEngine
