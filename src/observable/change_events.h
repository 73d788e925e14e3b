#pragma once

#include "events/smart_event.h"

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

// The three events of a collection, which owns them and decides what they tell.
template <class K, class V>
class ObservableEvents {
public:
    explicit ObservableEvents(const Object* owner) : added_(owner), removed_(owner), updated_(owner) {}

    Event<K, V>& onAdded() const { return added_; }
    Event<K, V>& onRemoved() const { return removed_; }
    Event<K, V, V>& onUpdated() const { return updated_; }

    void onAdd(const K& key, const V& newValue) { added_.fire(key, newValue); }
    void onRemove(const K& key, const V& oldValue) { removed_.fire(key, oldValue); }
    void onUpdate(const K& key, const V& newValue, const V& oldValue) { updated_.fire(key, newValue, oldValue); }

    // Ends every subscription.
    void clear() {
        added_.clear();
        removed_.clear();
        updated_.clear();
    }

private:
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
