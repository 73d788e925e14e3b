#pragma once

#include "observable/map/cherry_picked_single_seq.h"
#include "observable/map/combined_map.h"
#include "observable/map/consolidated_map.h"
#include "observable/map/element_aggregate_map.h"
#include "observable/map/filtered_map.h"
#include "observable/map/group_impl.h"
#include "observable/map/key_mapped_map.h"
#include "observable/map/keyed_set.h"
#include "observable/map/map_with_fallback.h"
#include "observable/map/merged_map.h"
#include "observable/map/re_indexed_map.h"
#include "observable/map/value_mapped_map.h"

namespace TorqEngine {
inline namespace observable {

// The key type of the map that a pointer such as `Ref<MutableMap<int, float>>` leads to.
template <class Pointer>
using KeyOf = typename std::remove_cvref_t<Pointer>::element_type::Key;

template <class Pointer>
concept MapPointer = std::convertible_to<Pointer, std::shared_ptr<Map<KeyOf<Pointer>, ElementOf<Pointer>>>>;

// Makes live maps of sequences and of other maps. As with sequences, a view lives as long as somebody holds it or
// listens to it, and keeps its sources alive.
namespace Observable {

// Maps of a sequence

// Groups that run empty leave the map unless `persistentGroups` is set.
template <SeqPointer S, class F, class V = ElementOf<S>, class K = std::decay_t<std::invoke_result_t<F&, const V&>>>
Ref<Group<K, V>> groupBy(const S& seq, F selector, bool persistentGroups = false) {
    if (persistentGroups) return make<PersistentGroup<K, V>>(seq, std::move(selector));
    return make<NonPersistentGroup<K, V>>(seq, std::move(selector));
}
// Groups that stay, with one for each of `initialGroups` from the start.
template <SeqPointer S, class F, class V = ElementOf<S>, class K = std::decay_t<std::invoke_result_t<F&, const V&>>>
Ref<Group<K, V>> groupBy(const S& seq, F selector, const std::vector<K>& initialGroups) {
    const auto groups = groupBy(seq, std::move(selector), true);
    for (const K& key : initialGroups) groups->at(key);
    return groups;
}
// Each element under a key of its own.
template <SeqPointer S, class F, class V = ElementOf<S>, class K = std::decay_t<std::invoke_result_t<F&, const V&>>>
Ref<Map<K, V>> indexBy(const S& seq, F indexFn) {
    return make<IndexedSeqImpl<K, V>>(Ref<Seq<V>>(seq), std::move(indexFn));
}
// A set that follows the sequence while the caller keeps the registrations. It may also be changed by hand.
template <SeqPointer S, class F, class V = ElementOf<S>, class K = std::decay_t<std::invoke_result_t<F&, const V&>>>
Ref<KeyedSet<K, V>> toKeyedSet(const S& seq, F keyFn, std::vector<Ref<Registration>>& registrations) {
    const auto set = make<KeyedSet<K, V>>(*seq, std::move(keyFn));
    registrations.push_back(seq->onAdded().register_([set](int, const V& value) { set->upsert(value); }));
    // While elements change places the sequence holds one of them twice.
    const auto leave = [set, source = &*seq](const V& old) {
        if (!set->containsKey(set->keyOf(old))) return;
        for (const V& value : *source)
            if (equals(value, old)) return;
        set->remove(old);
    };
    registrations.push_back(seq->onRemoved().register_([leave](int, const V& old) { leave(old); }));
    registrations.push_back(seq->onUpdated().register_([set, leave](int, const V& value, const V& old) {
        if (!same(set->keyOf(value), set->keyOf(old))) leave(old);
        set->upsert(value);
    }));
    return set;
}

// Maps of a map

template <MapPointer M, class F, class K = KeyOf<M>, class V = ElementOf<M>>
Ref<Map<K, V>> filterBy(const M& map, F filter) {
    return make<FilteredMap<K, V>>(map, std::move(filter));
}
template <MapPointer M, class F, class V2 = std::decay_t<std::invoke_result_t<F&, const ElementOf<M>&>>>
Ref<Map<KeyOf<M>, V2>> mapValue(const M& map, F mapFn) {
    return make<ValueMappedMap<KeyOf<M>, ElementOf<M>, V2>>(map, std::move(mapFn));
}
// `invFn` leads back from the new keys to the old ones, and may answer with none.
template <MapPointer M, class F, class I, class K2 = std::decay_t<std::invoke_result_t<F&, const KeyOf<M>&>>>
Ref<Map<K2, ElementOf<M>>> mapKey(const M& map, F fn, I invFn) {
    return make<KeyMappedMap<KeyOf<M>, K2, ElementOf<M>>>(map, std::move(fn), std::move(invFn));
}
template <MapPointer M, class F, class V = ElementOf<M>, class K = std::decay_t<std::invoke_result_t<F&, const V&>>>
Ref<Map<K, V>> reIndexBy(const M& map, F indexFn) {
    return make<ReIndexedMap<KeyOf<M>, K, V>>(Ref<Map<KeyOf<M>, V>>(map), std::move(indexFn));
}

// The value under one key; none while the key is absent.
template <MapPointer M>
Ref<SingleSeq<ElementOf<M>>> cherryPick(const M& map, const std::type_identity_t<KeyOf<M>>& key) {
    return make<CherryPickedSingleSeq<KeyOf<M>, ElementOf<M>>>(map, key);
}

// Several maps in one

template <MapPointer M, class K = KeyOf<M>, class V = ElementOf<M>>
Ref<Map<K, V>> fallbackTo(const M& map, const std::type_identity_t<Ref<Map<K, V>>>& parent) {
    return make<MapWithFallback<K, V>>(map, parent);
}
// The second map's keys get `ns` in front.
template <MapPointer M, class V = ElementOf<M>>
Ref<Map<std::string, V>> mergeWithNamespace(const M& map, const std::string& ns,
                                            const std::type_identity_t<Ref<Map<std::string, V>>>& second) {
    const auto prefixed = mapKey(
        second, [ns](const std::string& key) { return ns + key; },
        [ns](const std::string& key) {
            return key.starts_with(ns) ? std::optional(key.substr(ns.size())) : std::nullopt;
        });
    return make<MergedMap<std::string, V>>(map, prefixed);
}

// Sums and the like

// A running value for each group. `keyFn` and `valueFn` take (key, value), the others (running value, key, value).
template <MapPointer M, class KF, class VF, class Add, class Subtract, class A = KeyOf<M>, class B = ElementOf<M>>
auto consolidate(const M& map, KF keyFn, VF valueFn, Add addFn, Subtract subtractFn) {
    using K = std::decay_t<std::invoke_result_t<KF&, const A&, const B&>>;
    using V = std::decay_t<std::invoke_result_t<VF&, const A&, const B&>>;
    return Ref<Map<K, V>>(make<ConsolidatedMap<K, V, A, B>>(map, std::move(keyFn), std::move(valueFn), std::move(addFn),
                                                            std::move(subtractFn)));
}
// Both functions take (key, folded value, value).
template <MapPointer M, class Combine, class Split, class K = KeyOf<M>, class V = ElementOf<M>>
Ref<Map<K, V>> combine(const M& map, Combine combineFn, Split splitFn,
                       const std::type_identity_t<std::vector<Ref<Map<K, V>>>>& others) {
    return make<CombinedMap<K, V>>(std::move(combineFn), std::move(splitFn), map, others);
}
// `aggregateFn` takes (folded value, value).
template <MapPointer M, class F, class K = KeyOf<M>, class V = ElementOf<M>>
Ref<Map<K, V>> elementAggregate(const M& baseMap, F aggregateFn,
                                const std::type_identity_t<std::vector<Ref<Map<K, V>>>>& others) {
    return make<ElementAggregateMap<K, V>>(std::move(aggregateFn), baseMap, others);
}

}  // namespace Observable
}  // namespace observable
}  // namespace TorqEngine
