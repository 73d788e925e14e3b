#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "core/object.h"
#include "core/ordered_map.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Saved records as this version of the game can go on with them: tables change, and files get damaged.

// Copies of them after `edit`.
template <class T, class F>
std::vector<Ref<const T>> edited(std::vector<Ref<const T>> saved, F edit) {
    for (auto& record : saved) {
        const auto copy = std::make_shared<T>(*record);
        edit(*copy);
        record = copy;
    }
    return saved;
}

// The saved records of what there is, in its order. What the save doesn't know yet begins anew. Should two records have
// one key, the first counts.
template <class T, class K>
std::vector<Ref<const T>> completed(const std::vector<Ref<const T>>& fresh, const std::vector<Ref<const T>>& saved,
                                    K keyOf) {
    OrderedMap<std::decay_t<std::invoke_result_t<K&, const T&>>, Ref<const T>> known;
    for (const auto& record : saved)
        if (!known.contains(std::invoke(keyOf, *record))) known.add(std::invoke(keyOf, *record), record);
    std::vector<Ref<const T>> records;
    for (const auto& record : fresh) {
        const auto* there = known.find(std::invoke(keyOf, *record));
        records.push_back(there ? *there : record);
    }
    return records;
}

// The first of each key.
template <class T, class K>
std::vector<T> firstOfEach(const std::vector<T>& saved, K keyOf) {
    std::vector<T> first;
    for (const T& record : saved)
        if (std::ranges::none_of(first, [&](const T& other) { return keyOf(other) == keyOf(record); }))
            first.push_back(record);
    return first;
}

// The saved records that have a row in `table`, one for each of their types.
template <class T, class Table>
std::vector<Ref<const T>> stillKnown(std::vector<Ref<const T>> saved, const Table& table) {
    std::erase_if(saved, [&table](const auto& record) { return !table.containsKey(record->type); });
    return firstOfEach(saved, [](const auto& record) { return record->type; });
}

}  // namespace Kelmar::inline Hoardkeep
