#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "core/containers/sorted_map.h"
#include "core/pair.h"

namespace TorqEngine {
inline namespace datastructure {

// The smallest priority first; among equal ones, whoever came first. Walking it yields each entry with its priority and
// insertion number as key.
template <class TKey, class TVal>
class PriorityQueue {
    using Values = SortedMap<Pair<TKey, std::int32_t>, TVal>;

public:
    virtual ~PriorityQueue() = default;

    virtual void enqueue(TKey priority, TVal val) {
        values_.emplace(Pair{std::move(priority), taskId_++}, std::move(val));
    }
    // The first value, removed; an empty one when the queue is empty.
    TVal dequeue() {
        if (values_.empty()) return {};
        return std::move(values_.extract(values_.begin()).mapped());
    }
    TVal peek() const { return values_.empty() ? TVal{} : values_.begin()->second; }
    std::optional<Pair<TKey, TVal>> peekPair() const {
        if (values_.empty()) return {};
        return Pair<TKey, TVal>{values_.begin()->first.a, values_.begin()->second};
    }
    void clear() {
        values_.clear();
        taskId_ = firstId;
    }
    bool contains(const TVal& value) const {
        return std::any_of(begin(), end(), [&](const auto& entry) { return same(entry.second, value); });
    }
    int count() const { return static_cast<int>(values_.size()); }
    void removeAllValueOfKey(const TKey& key) {
        std::erase_if(values_, [&](const auto& entry) { return same(entry.first.a, key); });
    }
    typename Values::const_iterator begin() const { return values_.begin(); }
    typename Values::const_iterator end() const { return values_.end(); }

private:
    static constexpr std::int32_t firstId = std::numeric_limits<std::int32_t>::min();

    Values values_;
    std::int32_t taskId_ = firstId;
};

// Holds `size` entries at most: when it is full, the smallest priority makes room for the new entry.
template <class TKey, class TVal>
class FixedSizePriorityQueue : public PriorityQueue<TKey, TVal> {
public:
    explicit FixedSizePriorityQueue(int size) : size_(size) {
        if (size < 1) throw ArgumentError("A queue needs room for one entry at least");
    }
    void enqueue(TKey priority, TVal val) override {
        if (this->count() >= size_) this->dequeue();
        PriorityQueue<TKey, TVal>::enqueue(std::move(priority), std::move(val));
    }

private:
    int size_;
};

}  // namespace datastructure
}  // namespace TorqEngine
