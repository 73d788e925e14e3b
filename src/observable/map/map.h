#pragma once

#include "observable/change_events.h"
#include "observable/map/entry_list.h"
#include "observable/map/map_walk.h"

namespace TorqEngine {
inline namespace observable {

// What maps answer that cannot list their keys.
[[noreturn]] void throwListNotSupported();

// A live dictionary as its readers see it: values by key, in the order in which the keys came in, and an event for
// every change. Each event fires after the change, with the key first; an update carries the new value before the old.
template <class K, class V>
class Map : public ChangeEvents<K, V> {
public:
    // The value, or none when the key is absent. It stays valid until the map changes.
    virtual const V* tryGetValue(const K& key) const = 0;
    // An absent key fails.
    virtual const V& at(const K& key) const {
        if (const V* value = tryGetValue(key)) return *value;
        throw KeyNotFoundError("The given key '" + toText(key) + "' was not present in the dictionary.");
    }
    V getOrElse(const K& key, V fallback) const {
        const V* value = tryGetValue(key);
        return value ? *value : std::move(fallback);
    }
    bool containsKey(const K& key) const { return tryGetValue(key) != nullptr; }
    virtual int count() const = 0;

    // The entries as lists that follow the map. Holding one keeps the map alive.
    Ref<Seq<K>> keys() { return list<EntryPart::keys>(); }
    Ref<Seq<V>> values() { return list<EntryPart::values>(); }
    Ref<Seq<Pair<K, V>>> pairs() { return list<EntryPart::pairs>(); }

    // `for (const auto& [key, value] : *map)`. The walk fails on its next step after the map has gained or lost a key.
    virtual MapWalk<K, V> begin() const = 0;
    std::default_sentinel_t end() const { return {}; }

protected:
    // One of the three lists. A map that holds its entries itself has `make` make it.
    virtual Ref<Object> entryList(EntryPart part, MakeEntryList<K, V> make) = 0;

private:
    template <EntryPart part>
    auto list() {
        return std::static_pointer_cast<Seq<EntryPartOf<part, K, V>>>(entryList(part, &EntryListOf<part, K, V>::make));
    }
};

// The base of every map: it owns the events. A derived map fills itself in its constructor without firing, and then
// follows its sources; the handles are its last members.
template <class K, class V>
using MapMutation = Announcing<Map<K, V>>;

}  // namespace observable
}  // namespace TorqEngine
