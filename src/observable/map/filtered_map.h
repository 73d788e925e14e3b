#pragma once

#include "core/callback.h"
#include "observable/follower.h"
#include "observable/map/stored_map.h"

namespace TorqEngine {
inline namespace observable {

// The entries of another map whose value passes a filter. The filter is asked again whenever the source tells of the
// entry, and at no other time.
template <class K, class V>
class FilteredMap final : public StoredMap<K, V>, private Follower<K, V> {
public:
    FilteredMap(const Ref<Map<K, V>>& source, Function<V, bool> filter) : filter_(std::move(filter)) {
        for (const auto& [key, value] : *source)
            if (filter_(value)) this->entries_.add(key, value);
        registration_ = this->follow(*source, this);
    }

private:
    void handleAdded(const K& key, const V& newValue) override {
        if (filter_(newValue)) this->add(key, newValue);
    }
    void handleRemoved(const K& key, const V&) override {
        if (this->containsKey(key)) this->remove(key);
    }
    void handleUpdated(const K& key, const V& newValue, const V&) override {
        const bool passes = filter_(newValue);
        if (this->containsKey(key))
            passes ? this->update(key, newValue) : this->remove(key);
        else if (passes)
            this->add(key, newValue);
    }

    Function<V, bool> filter_;
    Ref<Registration> registration_;
};

}  // namespace observable
}  // namespace TorqEngine
