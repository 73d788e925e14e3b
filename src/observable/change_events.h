#pragma once

#include "events/smart_event.h"
#include "observable/turns.h"

namespace TorqEngine {
inline namespace observable {

// Whatever tells each of its changes, one element at a time and after it has been made. The key is the index in a
// sequence, always 0 for a single value, and the map's own key in a map.
template <class K, class V>
class ChangeEvents : public Object {
public:
    using Key = K;
    using Element = V;

    virtual Event<K, V>& onAdded() const = 0;       // key, new value
    virtual Event<K, V>& onRemoved() const = 0;     // key, old value
    virtual Event<K, V, V>& onUpdated() const = 0;  // key, new value, old value
};

// The three events of a collection, which owns them and decides what they tell. There is one order for all of them:
// what a listener changes is told when everybody has heard of the change before it.
template <class K, class V>
class ObservableEvents {
public:
    explicit ObservableEvents(const Object* owner) : added_(owner), removed_(owner), updated_(owner) {}

    Event<K, V>& onAdded() const { return added_; }
    Event<K, V>& onRemoved() const { return removed_; }
    Event<K, V, V>& onUpdated() const { return updated_; }

    void onAdd(const K& key, const V& newValue) { tell(added_, key, newValue); }
    void onRemove(const K& key, const V& oldValue) { tell(removed_, key, oldValue); }
    void onUpdate(const K& key, const V& newValue, const V& oldValue) { tell(updated_, key, newValue, oldValue); }

    // What `changes` tells is heard when it has ended, and before anything that a listener changes then.
    template <class Changes>
    void together(const Changes& changes) {
        turns_.run(changes);
    }

    // Ends every subscription.
    void clear() {
        added_.clear();
        removed_.clear();
        updated_.clear();
    }

private:
    template <class... A>
    void tell(SmartEvent<A...>& event, const A&... values) {
        if (event.registrations() > 0) tellInTurn(event, values...);
    }
    // Apart, since most collections have no listeners.
    template <class... A>
    [[gnu::noinline]] void tellInTurn(SmartEvent<A...>& event, const A&... values) {
        if (!turns_.running()) return turns_.run([&] { event.fire(values...); });
        turns_.wait([&event, registrations = event.registrations(), ... values = values] {
            event.fireAmong(registrations, values...);
        });
    }

    Turns turns_;
    mutable SmartEvent<K, V> added_;
    mutable SmartEvent<K, V> removed_;
    mutable SmartEvent<K, V, V> updated_;
};

// A collection with events of its own. `Face` is what others see of it: a sequence, a single value or a map.
template <class Face>
class Announcing : public Face {
public:
    using typename Face::Element;
    using typename Face::Key;

    Event<Key, Element>& onAdded() const final { return events.onAdded(); }
    Event<Key, Element>& onRemoved() const final { return events.onRemoved(); }
    Event<Key, Element, Element>& onUpdated() const final { return events.onUpdated(); }

protected:
    Announcing() : events(this) {}

    ObservableEvents<Key, Element> events;
};

}  // namespace observable
}  // namespace TorqEngine
