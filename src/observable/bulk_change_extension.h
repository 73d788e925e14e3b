#pragma once

#include <type_traits>

#include "observable/change_events.h"

namespace TorqEngine {
inline namespace observable {

// Subscribes to the changes of a collection; one handle ends it all. Nothing is called for what the collection already
// holds: who needs that reads it first.
namespace BulkChangeExtension {

template <class K, class V>
using OnChange = std::type_identity_t<Procedure<K, V>>;  // key, value
template <class K, class V>
using OnUpdate = std::type_identity_t<Procedure<K, V, V>>;  // key, new value, old value

template <class K, class V>
[[nodiscard]] Ref<Registration> register_(const ChangeEvents<K, V>& source, OnChange<K, V> onAdded,
                                          OnChange<K, V> onRemoved, OnUpdate<K, V> onUpdated) {
    return std::make_shared<RegistrationGroup>(std::initializer_list<Ref<Registration>>{
        source.onAdded().register_(std::move(onAdded)),
        source.onRemoved().register_(std::move(onRemoved)),
        source.onUpdated().register_(std::move(onUpdated)),
    });
}

template <class K, class V>
[[nodiscard]] Ref<Registration> registerAddedOnly(const ChangeEvents<K, V>& source, OnChange<K, V> onAdded) {
    return source.onAdded().register_(std::move(onAdded));
}

template <class K, class V>
[[nodiscard]] Ref<Registration> registerRemovedOnly(const ChangeEvents<K, V>& source, OnChange<K, V> onRemoved) {
    return source.onRemoved().register_(std::move(onRemoved));
}

template <class K, class V>
[[nodiscard]] Ref<Registration> registerUpdateOnly(const ChangeEvents<K, V>& source, OnUpdate<K, V> onUpdated) {
    return source.onUpdated().register_(std::move(onUpdated));
}

// An addition counts as an update from the empty value; removals are ignored.
template <class K, class V>
[[nodiscard]] Ref<Registration> registerNewValue(const ChangeEvents<K, V>& source, OnUpdate<K, V> onUpdated) {
    auto added = source.onAdded().register_([onUpdated](const K& key, const V& value) { onUpdated(key, value, V{}); });
    return std::make_shared<RegistrationGroup>(
        std::initializer_list<Ref<Registration>>{std::move(added), source.onUpdated().register_(std::move(onUpdated))});
}

}  // namespace BulkChangeExtension
}  // namespace observable
}  // namespace TorqEngine
