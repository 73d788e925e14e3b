#pragma once

#include <algorithm>

#include "core/ordered_map.h"
#include "events/smart_event.h"
#include "futures/future.h"

namespace TorqEngine {
inline namespace concurrent {

template <class T>
class Generator;

// What `groupBy` tells of: a key, and the stream of its values.
template <class K, class V>
struct KeyValuePairCV {
    K key;
    V value;
};

// Values that come one after the other, to be followed, changed and sorted on their way. A `Generator` pushes them. A
// stream keeps its handlers, and through them the streams that were made of it; `handleWeak` is a subscription like any
// other. Those hear of a value first.
template <class A = void>
class EventStream : public Object {
public:
    using Value = A;

    void handle(Procedure<A> handler) { handlers_.push_back(std::move(handler)); }
    [[nodiscard]] Ref<Registration> handleWeak(Procedure<A> handler) { return event_.register_(std::move(handler)); }
    // The last one that is the same; harmless when there is none.
    void unhandle(const Procedure<A>& handler) {
        const auto last = std::find(handlers_.rbegin(), handlers_.rend(), handler);
        if (last != handlers_.rend()) handlers_.erase(std::next(last).base());
    }

    template <class F>
    auto map(F fn) {
        using B = std::remove_cvref_t<std::invoke_result_t<F&, const A&>>;
        return derive<B>([fn = std::move(fn)](const A& value, const auto& next) mutable { next->push(fn(value)); });
    }
    // `fn` returns a stream, all of whose later values come here, or a future, whose value does.
    template <class F>
    auto flatmap(F fn) {
        using Source = typename std::invoke_result_t<F&, const A&>::element_type;
        using B = typename Source::Value;
        return derive<B>([fn = std::move(fn)](const A& value, const auto& next) mutable {
            const auto source = fn(value);
            const Procedure<B> forward = [next](const B& later) { next->push(later); };
            if constexpr (std::is_base_of_v<EventStream<B>, Source>)
                source->handle(forward);
            else
                source->onSuccess(forward);
        });
    }
    template <class F>
    Ref<EventStream> filter(F condition) {
        return derive<A>([condition = std::move(condition)](const A& value, const auto& next) mutable {
            if (condition(value)) next->push(value);
        });
    }
    // Lists of `size` values each.
    auto grouped(int size) {
        if (size < 1) throw ArgumentError("A group has at least one value, not " + toText(size));
        return derive<std::vector<A>>([size = static_cast<std::size_t>(size), group = std::vector<A>()](
                                          const A& value, const auto& next) mutable {
            group.push_back(value);
            if (group.size() == size) next->push(std::exchange(group, {}));
        });
    }
    // A stream for each key that `classifier` finds, told of before its first value arrives there.
    template <class F>
    auto groupBy(F classifier) {
        using K = std::remove_cvref_t<std::invoke_result_t<F&, const A&>>;
        using Group = KeyValuePairCV<K, Ref<EventStream>>;
        return derive<Group>([classifier = std::move(classifier), groups = OrderedMap<K, Ref<EventStream>>()](
                                 const A& value, const auto& next) mutable {
            const K key = classifier(value);
            const Ref<EventStream>* known = groups.find(key);
            const auto group = known ? *known : Ref<EventStream>(std::make_shared<EventStream>());
            if (!known) {
                groups.add(key, group);
                next->push(Group{key, group});
            }
            group->push(value);
        });
    }

private:
    template <class B>
    friend class EventStream;
    friend class Generator<A>;

    // `step` pushes what it makes of each value.
    template <class B, class Step>
    Ref<EventStream<B>> derive(Step step) {
        const Ref<EventStream<B>> next = std::make_shared<EventStream<B>>();
        handle([step = std::move(step), next](const A& value) mutable { step(value, next); });
        return next;
    }
    void push(const A& value) {
        const auto handlers = handlers_;  // whoever comes or goes meanwhile does so for the next value
        event_.fire(value);
        for (const auto& handler : handlers)
            if (handler) handler(value);
    }
    void dispose() {
        handlers_.clear();
        event_.clear();
    }

    std::vector<Procedure<A>> handlers_;
    SmartEvent<A> event_{this};
};

// A source of values, for code that doesn't know their kind.
class IGenerator : public Object {
public:
    virtual void dispose() = 0;
    virtual void pushUnsafe(const Value& value) = 0;
};

// Pushes values into its stream.
template <class T>
class Generator final : public IGenerator {
public:
    const Ref<EventStream<T>>& stream() const { return stream_; }
    void push(const T& value) { stream_->push(value); }
    void pushUnsafe(const Value& value) override { push(value.empty() ? T{} : value.get<T>()); }
    // Forgets all handlers. New ones may come.
    void dispose() override { stream_->dispose(); }

private:
    const Ref<EventStream<T>> stream_ = std::make_shared<EventStream<T>>();
};

// What joins streams and waits for them.
template <>
class EventStream<void> {
public:
    using UnsubscribeAction = Procedure<>;

    template <class Base, class A>
    static Ref<EventStream<Base>> join(const Ref<EventStream<A>>& self,
                                       const std::vector<Ref<EventStream<Base>>>& others) {
        const auto all = self->map([](const A& value) { return Base(value); });
        for (const auto& other : others) other->handle([all](const Base& value) { all->push(value); });
        return all;
    }
    template <class A, class Condition>
    static UnsubscribeAction handleWithFilter(const Ref<EventStream<A>>& self, Condition condition,
                                              std::type_identity_t<Procedure<A>> handler) {
        const auto filtered = when<A>(std::move(condition), std::move(handler));
        self->handle(filtered);
        return [stream = std::weak_ptr(self), filtered] {
            if (const auto there = stream.lock()) there->unhandle(filtered);
        };
    }
    template <class A, class Condition>
    [[nodiscard]] static Ref<Registration> handleWeakWithFilter(const Ref<EventStream<A>>& self, Condition condition,
                                                                std::type_identity_t<Procedure<A>> handler) {
        return self->handleWeak(when<A>(std::move(condition), std::move(handler)));
    }
    // `cleanUp` gets each value after everybody else.
    template <class A>
    static Ref<EventStream<A>> withCleanUp(const Ref<EventStream<A>>& self,
                                           std::type_identity_t<Procedure<A>> cleanUp) {
        return self->template derive<A>([cleanUp = std::move(cleanUp)](const A& value, const auto& next) {
            next->push(value);
            cleanUp(value);
        });
    }

    // The next value, or the next one that fits. With a time limit it fails after so many seconds.
    template <class A>
    static Ref<Future<A>> awaitMessage(const Ref<EventStream<A>>& self) {
        return awaitMessageWithFilter(self, [](const A&) { return true; });
    }
    template <class A>
    static Ref<Future<A>> awaitMessage(const Ref<EventStream<A>>& self, float timeout) {
        return Future<>::rejectAfter(awaitMessage(self), timeout);
    }
    template <class A, class Condition>
    static Ref<Future<A>> awaitMessageWithFilter(const Ref<EventStream<A>>& self, Condition condition) {
        const Promise<A> p;
        self->handle(Awaiting<A>{self, std::move(condition), p});
        return p.future();
    }
    template <class A, class Condition>
    static Ref<Future<A>> awaitMessageWithFilter(const Ref<EventStream<A>>& self, Condition condition, float timeout) {
        return Future<>::rejectAfter(awaitMessageWithFilter(self, std::move(condition)), timeout);
    }

private:
    template <class A>
    static Procedure<A> when(Function<A, bool> condition, Procedure<A> handler) {
        return [condition = std::move(condition), handler = std::move(handler)](const A& value) {
            if (condition(value)) handler(value);
        };
    }

    // A handler that leaves its stream with the first value that fits.
    template <class A>
    struct Awaiting {
        std::weak_ptr<EventStream<A>> stream;
        Function<A, bool> condition;
        Promise<A> promise;

        void operator()(const A& value) const {
            if (promise.isCompleted() || !condition(value)) return;
            if (const auto there = stream.lock()) there->unhandle(*this);
            promise.resolve(value);
        }
        bool operator==(const Awaiting& other) const { return promise.future() == other.promise.future(); }
    };
};

class EventStreamExtension {
public:
    template <class A>
    static void registerIntoGroup(const Ref<EventStream<A>>& source, RegistrationGroup& rg,
                                  std::type_identity_t<Procedure<A>> handler) {
        rg.addRegistration(source->handleWeak(std::move(handler)));
    }
    template <class A, class Condition>
    static void registerIntoGroup(const Ref<EventStream<A>>& source, RegistrationGroup& rg, Condition condition,
                                  std::type_identity_t<Procedure<A>> handler) {
        rg.addRegistration(EventStream<>::handleWeakWithFilter(source, std::move(condition), std::move(handler)));
    }
    template <class A, class K>
    static void registerIntoGroupMap(const Ref<EventStream<A>>& source, RegistrationGroupMap<K>& rgm,
                                     const std::type_identity_t<K>& key, std::type_identity_t<Procedure<A>> handler) {
        rgm.addRegistration(key, source->handleWeak(std::move(handler)));
    }
};

}  // namespace concurrent
}  // namespace TorqEngine
