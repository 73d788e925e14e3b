#pragma once

#include "core/compare.h"
#include "observable/follower.h"
#include "observable/seq/seq_mutation.h"

namespace TorqEngine {
inline namespace observable {

// Compares from the largest to the smallest.
template <class C>
struct InversedComparer {
    int operator()(const C& x, const C& y) const { return compare(y, x); }
};

// A sequence in the order of a key. The key also identifies: of several elements with one key only the latest is shown,
// so callers who want to see them all end the key with something unique. The very same element may come twice.
template <class K, class V>
class SortedSeq final : public SeqMutation<V>, private Follower<int, V> {
public:
    using Comparer = Function<K, K, int>;  // negative, zero or positive

    // Throws when two different elements have the same key.
    SortedSeq(const Ref<Seq<V>>& source, Function<V, K> sortKey, bool ascending)
        : SortedSeq(source, std::move(sortKey), ascending, {}) {}
    SortedSeq(const Ref<Seq<V>>& source, Function<V, K> sortKey, Comparer comparer)
        : SortedSeq(source, std::move(sortKey), true, std::move(comparer)) {}

    int count() const override { return static_cast<int>(sorted_.size()); }
    V at(int idx) const override {
        if (idx < 0 || idx >= count()) throw IndexError();
        return sorted_[idx].value;
    }
    // Where the element with the key of `value` stands, or -1.
    int indexOf(const V& value) const {
        const K key = keyOf(value);
        const int idx = place(key);
        return holds(idx, key) ? idx : -1;
    }

private:
    struct Entry {
        K key;
        V value;
    };

    SortedSeq(const Ref<Seq<V>>& source, Function<V, K> sortKey, bool ascending, Comparer comparer)
        : sortKey_(std::move(sortKey)), comparer_(std::move(comparer)), ascending_(ascending) {
        sorted_.reserve(source->count());
        for (const V& value : *source) sorted_.push_back({keyOf(value), value});
        std::sort(sorted_.begin(), sorted_.end(),
                  [this](const Entry& a, const Entry& b) { return order(a.key, b.key) < 0; });
        for (std::size_t i = 1; i < sorted_.size(); ++i) {
            if (order(sorted_[i - 1].key, sorted_[i].key) != 0) continue;
            if (!equals(sorted_[i - 1].value, sorted_[i].value))
                throw ArgumentError("An item with the same key has already been added. Key: " + toText(sorted_[i].key));
            again_.push_back(sorted_[i].key);
        }
        const auto sameKey = [this](const Entry& a, const Entry& b) { return order(a.key, b.key) == 0; };
        if (!again_.empty()) sorted_.erase(std::unique(sorted_.begin(), sorted_.end(), sameKey), sorted_.end());
        registration_ = this->follow(*source, this);
    }

    K keyOf(const V& value) const { return sortKey_.callHeld(value); }
    int order(const K& a, const K& b) const {
        if (comparer_) return comparer_.callHeld(a, b);
        return ascending_ ? compare(a, b) : InversedComparer<K>()(a, b);
    }
    // Where a key stands or would stand.
    int place(const K& key) const {
        const auto at =
            std::lower_bound(sorted_.begin(), sorted_.end(), key,
                             [this](const Entry& entry, const K& wanted) { return order(entry.key, wanted) < 0; });
        return static_cast<int>(at - sorted_.begin());
    }
    bool holds(int idx, const K& key) const { return idx < count() && order(sorted_[idx].key, key) == 0; }

    // `joins` unless it takes the place of an element with the same key.
    void upsert(const K& key, const V& value, bool joins) {
        const int idx = place(key);
        if (!holds(idx, key)) {
            sorted_.insert(sorted_.begin() + idx, {key, value});
            return this->events.onAdd(idx, value);
        }
        const V old = std::exchange(sorted_[idx].value, value);
        if (!equals(old, value))
            std::erase_if(again_, [&](const K& other) { return order(other, key) == 0; });
        else if (joins)
            again_.push_back(key);
        this->events.onUpdate(idx, value, old);
    }
    void remove(const K& key, const V& value) {
        const int idx = place(key);
        if (!holds(idx, key) || !equals(sorted_[idx].value, value)) return;
        const auto other =
            std::find_if(again_.begin(), again_.end(), [&](const K& other) { return order(other, key) == 0; });
        if (other != again_.end()) return void(again_.erase(other));
        sorted_.erase(sorted_.begin() + idx);
        this->events.onRemove(idx, value);
    }

    void handleAdded(const int&, const V& newValue) override { upsert(keyOf(newValue), newValue, true); }
    void handleRemoved(const int&, const V& oldValue) override { remove(keyOf(oldValue), oldValue); }
    void handleUpdated(const int&, const V& newValue, const V& oldValue) override {
        const K oldKey = keyOf(oldValue);
        const K newKey = keyOf(newValue);
        if (same(oldKey, newKey)) return upsert(newKey, newValue, !equals(newValue, oldValue));
        Failures failures;
        failures.attempt([&] { remove(oldKey, oldValue); });
        failures.attempt([&] { upsert(newKey, newValue, true); });
        failures.rethrow();
    }

    Function<V, K> sortKey_;
    Comparer comparer_;
    bool ascending_;
    std::vector<Entry> sorted_;
    std::vector<K> again_;  // the keys of elements that the source holds once more
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
