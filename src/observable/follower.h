#pragma once

#include "observable/bulk_change_extension.h"

namespace TorqEngine {
inline namespace observable {

// The listening half of a view: one method for each kind of change of the collection that it follows. A view keeps the
// handle that `follow` returns as its last member.
template <class K, class V>
class Follower {
protected:
    ~Follower() = default;

    virtual void handleAdded(const K& key, const V& newValue) = 0;
    virtual void handleRemoved(const K& key, const V& oldValue) = 0;
    virtual void handleUpdated(const K& key, const V& newValue, const V& oldValue) = 0;

    // `self` is the view, which may lose its last owner while it passes a change on: each call pins it.
    [[nodiscard]] Ref<Registration> follow(const ChangeEvents<K, V>& source, const Object* self) {
        return BulkChangeExtension::register_(
            source,
            [this, self](const K& key, const V& value) {
                const auto pin = self->weak_from_this().lock();
                handleAdded(key, value);
            },
            [this, self](const K& key, const V& value) {
                const auto pin = self->weak_from_this().lock();
                handleRemoved(key, value);
            },
            [this, self](const K& key, const V& newValue, const V& oldValue) {
                const auto pin = self->weak_from_this().lock();
                handleUpdated(key, newValue, oldValue);
            });
    }
};

}  // namespace observable
}  // namespace TorqEngine
