#pragma once

#include <optional>

#include "observable/map/immutable_map.h"

namespace TorqEngine {
inline namespace observable {

// A running value for each group of another map's entries, such as the income of all floors for each world. An entry
// that joins or leaves a group changes the group's value in place; a group that was once there stays.
template <class K, class V, class A, class B>
class ConsolidatedMap final : public ImmutableMap<K, V>, private Follower<A, B> {
public:
    ConsolidatedMap(const Ref<Map<A, B>>& source, Function<A, B, K> groupFn, Function<A, B, V> valueSelector,
                    Function<V, A, B, V> combineFn, Function<V, A, B, V> splitFn)
        : groupFn_(std::move(groupFn)),
          valueSelector_(std::move(valueSelector)),
          combineFn_(std::move(combineFn)),
          splitFn_(std::move(splitFn)) {
        for (const auto& [key, value] : *source) {
            const K group = groupFn_(key, value);
            this->entries_.set(group, joined(group, key, value));
        }
        registration_ = this->follow(*source, this);
    }

private:
    // The group's value once the entry has joined it.
    V joined(const K& group, const A& key, const B& value) const {
        const V* there = this->tryGetValue(group);
        return there ? combineFn_(*there, key, value) : valueSelector_(key, value);
    }

    void handleAdded(const A& key, const B& newValue) override {
        const K group = groupFn_(key, newValue);
        this->put(group, joined(group, key, newValue));
    }
    void handleRemoved(const A& key, const B& oldValue) override {
        const K group = groupFn_(key, oldValue);
        this->put(group, splitFn_(this->at(group), key, oldValue));
    }
    void handleUpdated(const A& key, const B& newValue, const B& oldValue) override {
        const K from = groupFn_(key, oldValue);
        const K to = groupFn_(key, newValue);
        const V before = this->at(from);
        const V left = splitFn_(before, key, oldValue);
        if (same(from, to)) return this->put(from, combineFn_(left, key, newValue));

        // Both groups have changed before anybody hears of either.
        const V* there = this->tryGetValue(to);
        const std::optional<V> reached = there ? std::optional<V>(*there) : std::nullopt;
        const V grown = joined(to, key, newValue);
        this->entries_.set(from, left);
        this->entries_.set(to, grown);
        this->events.together([&] {
            this->events.onUpdate(from, left, before);
            reached ? this->events.onUpdate(to, grown, *reached) : this->events.onAdd(to, grown);
        });
    }

    Function<A, B, K> groupFn_;
    Function<A, B, V> valueSelector_;
    Function<V, A, B, V> combineFn_;
    Function<V, A, B, V> splitFn_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
