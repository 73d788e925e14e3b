#pragma once

#include <array>
#include <memory>
#include <utility>
#include <vector>

#include "core/ordered_map.h"
#include "events/failures.h"
#include "observable/map/map.h"

namespace TorqEngine {
inline namespace observable {

// A map that holds its entries itself. Every change reaches the entries first, then those of the live `keys`, `values`
// and `pairs` that somebody has asked for, and last the map's own listeners. All of that happens before the operation
// returns, whatever a listener throws or changes in the meantime.
template <class K, class V>
class StoredMap : public MapMutation<K, V> {
public:
    const V* tryGetValue(const K& key) const override { return entries_.find(key); }
    int count() const override { return static_cast<int>(entries_.size()); }
    MapWalk<K, V> begin() const override { return MapWalk<K, V>(std::make_unique<Steps>(entries_)); }

protected:
    // A key that is there fails.
    void add(K key, V value) {
        settle();
        entries_.add(key, value);
        announce({&key, &value, nullptr}, [&] { this->events.onAdd(key, value); });
    }
    // An absent key fails, here and in `update`.
    void remove(K key) {
        settle();
        const V old = std::move(entries_.at(key));
        entries_.remove(key);
        announce({&key, nullptr, &old}, [&] { this->events.onRemove(key, old); });
    }
    void update(K key, V value) {
        settle();
        const V old = std::exchange(entries_.at(key), value);
        announce({&key, &value, &old}, [&] { this->events.onUpdate(key, value, old); });
    }
    void upsert(K key, V value) {
        settle();
        if (entries_.contains(key))
            update(std::move(key), std::move(value));
        else
            add(std::move(key), std::move(value));
    }
    // Every listener sees the map empty already.
    void clear() {
        settle();
        const auto gone = std::exchange(entries_, {});
        announce({nullptr, nullptr, nullptr, gone.size()}, [&] {
            this->events.together([&] {
                for (const auto& [key, value] : gone) this->events.onRemove(key, value);
            });
        });
    }

    Ref<Object> entryList(EntryPart part, MakeEntryList<K, V> make) override {
        if (!lists_) lists_ = std::make_unique<Lists>();
        auto& list = (*lists_)[static_cast<std::size_t>(part)];
        if (!list) {
            settle();
            list = make(entries_);
        }
        return list->seq(this->shared_from_this());
    }

    // Brings the live lists in step with the change that is under way. When one of their listeners changes the map
    // again, the lists first catch up with the former change.
    void settle() {
        Change* const change = open_;
        while (change && change->step < lists_->size() * change->entries) {
            const std::size_t step = change->step++;
            EntryList<K, V>* list = (*lists_)[step / change->entries].get();
            if (!list) continue;
            change->failures.attempt([&] {
                if (!change->key)
                    list->drop(static_cast<int>(change->entries - 1 - step % change->entries));
                else if (!change->removed)
                    list->handleAdded(*change->key, *change->added);
                else if (!change->added)
                    list->handleRemoved(*change->key, *change->removed);
                else
                    list->handleUpdated(*change->key, *change->added, *change->removed);
            });
        }
    }

    OrderedMap<K, V> entries_;

private:
    class Steps final : public MapWalk<K, V>::Steps {
    public:
        explicit Steps(const OrderedMap<K, V>& entries) : at_(entries.begin()), end_(entries.end()) {}
        bool atEnd() const override { return at_ == end_; }
        typename MapWalk<K, V>::Entry entry() const override { return {(*at_).first, (*at_).second}; }
        void next() override { ++at_; }

    private:
        typename OrderedMap<K, V>::const_iterator at_, end_;
    };

    // What the live lists have to follow: one entry, or with no key the loss of all `entries`.
    struct Change {
        const K* key;
        const V* added;
        const V* removed;
        std::size_t entries = 1;
        std::size_t step = 0;
        Failures failures = {};
    };

    // The map's own listeners hear when all lists are in step, though a list's listener may have changed the map again.
    template <class Tell>
    void announce(Change change, const Tell& tell) {
        if (!lists_) return tell();
        const auto pin = this->weak_from_this().lock();
        this->events.together([&] {
            tell();
            open_ = &change;
            settle();
            open_ = nullptr;
            change.failures.rethrow();
        });
    }

    using Lists = std::array<std::unique_ptr<EntryList<K, V>>, 3>;
    std::unique_ptr<Lists> lists_;
    Change* open_ = nullptr;
};

}  // namespace observable
}  // namespace TorqEngine
