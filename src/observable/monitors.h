#pragma once

#include <concepts>

#include "core/compare.h"
#include "observable/bulk_change_extension.h"

namespace TorqEngine {
inline namespace observable {

// Watching parts of a collection without handling its three events. An action takes the key, the new and the old value,
// or nothing at all; where there is no new or old value it gets the empty one. As with every subscription the action is
// not called for what is already there.
namespace Observable {

// Every change that passes a test of the key and the value: the new one, or the old one of a removal.
template <class K, class V>
[[nodiscard]] Ref<Registration> monitorWhere(const ChangeEvents<K, V>& source,
                                             std::type_identity_t<Function<K, V, bool>> test,
                                             BulkChangeExtension::OnUpdate<K, V> act) {
    return BulkChangeExtension::register_(
        source,
        [test, act](const K& key, const V& value) {
            if (!test || test(key, value)) act(key, value, V{});
        },
        [test, act](const K& key, const V& value) {
            if (!test || test(key, value)) act(key, V{}, value);
        },
        [test, act](const K& key, const V& newValue, const V& oldValue) {
            if (!test || test(key, newValue)) act(key, newValue, oldValue);
        });
}

template <class K, class V, class Act>
Procedure<K, V, V> asAction(Act act) {
    if constexpr (std::invocable<Act&, const K&, const V&, const V&>)
        return act;
    else
        return [act = std::move(act)](const K&, const V&, const V&) { act(); };
}

// `which` is a key, a test of the key or a test of key and value.
template <class K, class V, class Which, class Act>
[[nodiscard]] Ref<Registration> monitor(const ChangeEvents<K, V>& source, Which which, Act act) {
    auto action = asAction<K, V>(std::move(act));
    if constexpr (std::invocable<Which&, const K&, const V&>)
        return monitorWhere(source, std::move(which), std::move(action));
    else if constexpr (std::invocable<Which&, const K&>)
        return monitorWhere(
            source, [which](const K& key, const V&) { return which(key); }, std::move(action));
    else
        return monitorWhere(
            source, [wanted = K(std::move(which))](const K& key, const V&) { return same(wanted, key); },
            std::move(action));
}

template <class K, class V, class Act>
[[nodiscard]] Ref<Registration> onAnyChange(const ChangeEvents<K, V>& source, Act act) {
    return monitorWhere(source, {}, asAction<K, V>(std::move(act)));
}

// Calls with the new value of one key. Removals don't count.
template <class K, class V>
[[nodiscard]] Ref<Registration> monitorNewValue(const ChangeEvents<K, V>& source, std::type_identity_t<K> key,
                                                std::type_identity_t<Procedure<V>> act) {
    return BulkChangeExtension::registerNewValue(source, [key, act](const K& changed, const V& newValue, const V&) {
        if (same(key, changed)) act(newValue);
    });
}

// Calls with the new and the old value of one key, when it is replaced.
template <class K, class V>
[[nodiscard]] Ref<Registration> monitorUpdateOnly(const ChangeEvents<K, V>& source, std::type_identity_t<K> key,
                                                  std::type_identity_t<Procedure<V, V>> act) {
    return BulkChangeExtension::registerUpdateOnly(source,
                                                   [key, act](const K& changed, const V& newValue, const V& oldValue) {
                                                       if (same(key, changed)) act(newValue, oldValue);
                                                   });
}

}  // namespace Observable
}  // namespace observable
}  // namespace TorqEngine
