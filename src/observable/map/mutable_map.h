#pragma once

#include <initializer_list>
#include <string>

#include "core/value.h"
#include "observable/map/stored_map.h"

namespace TorqEngine {
inline namespace observable {

// The live dictionary that holds the game's keyed state and the properties of every screen element. Whoever owns one
// writes to it; everybody else follows it as a `Map`.
template <class K, class V>
class MutableMap : public StoredMap<K, V> {
    using Base = StoredMap<K, V>;

public:
    using Base::add;     // fails for a key that is there
    using Base::clear;   // announces the loss of every entry
    using Base::remove;  // fails for an absent key
    using Base::update;  // fails for an absent key, and announces equal values too
    using Base::upsert;

    // Each entry in turn. The first one that fails ends it, and those before it stay.
    template <class Entries = std::initializer_list<Pair<K, V>>>
    void addRange(const Entries& entries) {
        const auto pin = this->weak_from_this().lock();
        for (const auto& [key, value] : entries) add(key, value);
    }
    template <class Entries = std::initializer_list<Pair<K, V>>>
    void upsertRange(const Entries& entries) {
        const auto pin = this->weak_from_this().lock();
        for (const auto& [key, value] : entries) upsert(key, value);
    }

    // The keys of this moment, for walks that change the map.
    std::vector<K> getKeys() const {
        std::vector<K> keys;
        for (const auto& [key, value] : this->entries_) keys.push_back(key);
        return keys;
    }
    // The entries themselves, to be read or copied.
    operator const OrderedMap<K, V>&() const { return this->entries_; }
};

}  // namespace observable

// The properties of screen elements: compiled once.
extern template class OrderedMap<std::string, Value>;
extern template class SmartEvent<std::string, Value>;
extern template class SmartEvent<std::string, Value, Value>;
extern template class Map<std::string, Value>;
extern template class Announcing<Map<std::string, Value>>;
extern template class StoredMap<std::string, Value>;
extern template class MutableMap<std::string, Value>;

}  // namespace TorqEngine
