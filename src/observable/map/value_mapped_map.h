#pragma once

#include "core/callback.h"
#include "observable/follower.h"
#include "observable/map/stored_map.h"

namespace TorqEngine {
inline namespace observable {

// The keys of another map with mapped values. A value is mapped once, when the source adds or updates it. One that the
// function throws for is left out until it is updated.
template <class K, class V, class V2>
class ValueMappedMap final : public StoredMap<K, V2>, private Follower<K, V> {
public:
    ValueMappedMap(const Ref<Map<K, V>>& source, Function<V, V2> fn) : fn_(std::move(fn)) {
        for (const auto& [key, value] : *source) this->entries_.add(key, fn_(value));
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const K& key, const V& newValue) override { this->add(key, fn_(newValue)); }
    void handleRemoved(const K& key, const V&) override {
        if (this->containsKey(key)) this->remove(key);
    }
    void handleUpdated(const K& key, const V& newValue, const V&) override { this->upsert(key, fn_(newValue)); }

    Function<V, V2> fn_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
