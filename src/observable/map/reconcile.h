#pragma once

#include <functional>

#include "observable/map/keyed_set.h"
#include "observable/map/mutable_map.h"
#include "observable/map/observable_set.h"
#include "observable/seq/mutable_seq.h"

namespace TorqEngine {
inline namespace observable {

// Bringing a collection into line with new content, so that its listeners hear only of what changes: what both have is
// updated where it stands, the rest is added, and what the new content lacks is removed or reset. An empty collection
// takes the new content as it is, and then a key that comes twice is an error. Listeners may let go of the collection
// meanwhile: these hold it.
namespace Observable {

// What a map holds at this moment, to be ticked off.
template <class K, class V>
OrderedMap<K, V> entriesOf(const Map<K, V>& map) {
    OrderedMap<K, V> entries;
    for (const auto& [key, value] : map) entries.add(key, value);
    return entries;
}

template <class K, class V, class Values = std::initializer_list<V>>
void replaceAll(Ref<KeyedSet<K, V>> set, const Values& replacement) {
    if (set->count() == 0) return set->addRange(replacement);
    auto stale = entriesOf(*set);
    for (const V& value : replacement) {
        stale.remove(set->keyOf(value));
        set->upsert(value);
    }
    for (const auto& [key, value] : stale) set->remove(key);
}

// `keyFn` and `valueFn` make the map's keys and values of the replacement's; `std::identity` leaves one as it is.
template <class K, class V, class Entries, class KF, class VF>
void replaceAll(Ref<MutableMap<K, V>> map, const Entries& replacement, KF keyFn, VF valueFn) {
    if (map->count() == 0) {
        std::vector<Pair<K, V>> entries;
        for (const auto& [key, value] : replacement)
            entries.push_back({static_cast<K>(keyFn(key)), static_cast<V>(valueFn(value))});
        return map->addRange(entries);
    }
    auto stale = entriesOf(*map);
    for (const auto& [key, value] : replacement) {
        const K newKey = keyFn(key);
        stale.remove(newKey);
        map->upsert(newKey, valueFn(value));
    }
    for (const auto& [key, value] : stale) map->remove(key);
}
template <class K, class V, class Entries = std::initializer_list<Pair<K, V>>>
void replaceAll(Ref<MutableMap<K, V>> map, const Entries& replacement) {
    replaceAll(map, replacement, std::identity{}, std::identity{});
}
// One entry is left.
template <class K, class V>
void replaceAll(Ref<MutableMap<K, V>> map, const std::type_identity_t<K>& key, std::type_identity_t<V> value) {
    bool there = false;
    for (const K& present : map->getKeys()) {
        if (same(present, key)) {
            there = true;
            map->update(key, value);
        } else {
            map->remove(present);
        }
    }
    if (!there) map->add(key, std::move(value));
}

// What both have stays untouched.
template <class V, class Values = std::initializer_list<V>>
void replaceAll(Ref<ObservableSet<V>> set, const Values& replacement) {
    OrderedMap<V, bool> stale;
    for (const V& value : *set) stale.add(value, true);
    for (const V& value : replacement)
        if (!stale.remove(value)) set->add(value);
    for (const auto& [value, present] : stale) set->remove(value);
}

// `length` times the same element.
template <class V>
void replaceAll(Ref<MutableSeq<V>> seq, int length, const std::type_identity_t<V>& resetObj) {
    seq->clearUntilRemaining(length);
    const int present = seq->count();
    for (int i = 0; i < length; ++i) {
        if (i < present)
            seq->update(i, resetObj);
        else
            seq->add(resetObj);
    }
}

// Records that the replacement lacks become `resetFn(record)`, which must have the same key.
template <class K, class V, class Values, class F>
void resetWith(Ref<KeyedSet<K, V>> set, const Values& replacement, F resetFn) {
    if (set->count() == 0) return set->addRange(replacement);
    auto left = entriesOf(*set);
    for (const V& value : replacement) {
        left.remove(set->keyOf(value));
        set->upsert(value);
    }
    for (const auto& [key, value] : left) set->update(resetFn(value));
}
// Keys that the replacement lacks get the value `resetFn(key)`.
template <class K, class V, class Entries, class F>
void resetWith(Ref<MutableMap<K, V>> map, const Entries& replacement, F resetFn) {
    if (map->count() == 0) return map->addRange(replacement);
    auto left = entriesOf(*map);
    for (const auto& [key, value] : replacement) {
        left.remove(key);
        map->upsert(key, value);
    }
    for (const auto& [key, value] : left) map->update(key, resetFn(key));
}

}  // namespace Observable
}  // namespace observable
}  // namespace TorqEngine
