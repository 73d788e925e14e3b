#pragma once

#include "core/callback.h"
#include "observable/map/stored_map.h"

namespace TorqEngine {
inline namespace observable {

// A live set of records, each found by a key that is read from the record itself. The key of a stored record is not
// read again: store an edited copy, never edit in place.
template <class K, class V>
class KeyedSet : public StoredMap<K, V> {
    using Base = StoredMap<K, V>;

public:
    explicit KeyedSet(Function<V, K> keyFn) : keyFn_(std::move(keyFn)) {}
    template <class Values = std::initializer_list<V>>
    KeyedSet(const Values& values, Function<V, K> keyFn) : keyFn_(std::move(keyFn)) {
        for (const V& value : values) this->entries_.add(keyOf(value), value);
    }

    K keyOf(const V& value) const { return keyFn_.callHeld(value); }
    // Fails when a record with its key is there; the other operations fail when there is none.
    void add(const V& value) { Base::add(keyOf(value), value); }
    void update(const V& value) { Base::update(keyOf(value), value); }
    void upsert(const V& value) { Base::upsert(keyOf(value), value); }
    // Removes what is stored under the record's key.
    void remove(const V& value) { Base::remove(keyOf(value)); }
    void remove(const K& key) requires(!std::same_as<K, V>) { Base::remove(key); }
    using Base::clear;
    // Each one in turn. The first that fails ends it, and those before it stay.
    template <class Values = std::initializer_list<V>>
    void addRange(const Values& values) {
        const auto pin = this->weak_from_this().lock();
        for (const V& value : values) add(value);
    }
    template <class Values = std::initializer_list<V>>
    void upsertRange(const Values& values) {
        const auto pin = this->weak_from_this().lock();
        for (const V& value : values) upsert(value);
    }
    template <class Keys = std::initializer_list<K>>
    void removeRange(const Keys& keys) {
        const auto pin = this->weak_from_this().lock();
        for (const K& key : keys) Base::remove(key);
    }
    // Edits a copy of the record under `key`, such as `[](FloorRecord& floor) { ++floor.level; }`, and stores it, or
    // the record that `change` returns.
    template <class F>
    void update(const K& key, F change) {
        this->settle();  // or the copy would undo what listeners of the lists change first
        const V& stored = this->at(key);
        if constexpr (requires { V(stored->clone()); }) {
            const auto copy = stored->clone();  // whole, whatever derives from the record's type
            upsert(changed(copy, *copy, change));
        } else if constexpr (requires { typename V::element_type; }) {
            const auto copy = std::make_shared<std::remove_const_t<typename V::element_type>>(*stored);
            upsert(changed(copy, *copy, change));
        } else {
            V copy = stored;
            upsert(changed(copy, copy, change));
        }
    }
    // Puts a record in the place of another, whose key may differ.
    void replace(const V& old, const V& value) {
        const auto pin = this->weak_from_this().lock();
        const K oldKey = keyOf(old);
        if (same(oldKey, keyOf(value))) return update(value);
        this->at(oldKey);  // fails before anything has changed
        Failures failures;
        failures.attempt([&] { Base::remove(oldKey); });
        failures.attempt([&] { add(value); });
        failures.rethrow();
    }

private:
    template <class F, class Record>
    static V changed(const V& copy, Record& record, F& change) {
        if constexpr (std::is_convertible_v<std::invoke_result_t<F&, Record&>, V>) return change(record);
        change(record);
        return copy;
    }

    Function<V, K> keyFn_;
};

}  // namespace observable
}  // namespace TorqEngine
