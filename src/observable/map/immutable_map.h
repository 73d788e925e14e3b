#pragma once

#include <vector>

#include "core/callback.h"
#include "observable/follower.h"
#include "observable/map/stored_map.h"

namespace TorqEngine {
inline namespace observable {

// The base of maps that work out their entries from those of other maps. Follow them by their events: `keys`, `values`
// and `pairs` stay as they were when somebody first asked for them.
template <class K, class V>
class ImmutableMap : public StoredMap<K, V> {
protected:
    // Writes an entry and tells it.
    void put(const K& key, const V& value) {
        if (V* there = this->entries_.find(key)) {
            const V old = std::exchange(*there, value);
            this->events.onUpdate(key, value, old);
        } else {
            this->entries_.add(key, value);
            this->events.onAdd(key, value);
        }
    }
    void drop(const K& key) {
        const V old = this->at(key);
        this->entries_.remove(key);
        this->events.onRemove(key, old);
    }
};

}  // namespace observable
}  // namespace TorqEngine
