#pragma once

#include <vector>

#include "core/object.h"
#include "core/ordered_map.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The saved records of what there is, in its order. What the save doesn't know yet begins anew.
template <class T, class K>
std::vector<Ref<const T>> completed(const std::vector<Ref<const T>>& fresh, const std::vector<Ref<const T>>& saved,
                                    K keyOf) {
    OrderedMap<std::decay_t<std::invoke_result_t<K&, const T&>>, Ref<const T>> known;
    for (const auto& record : saved) known.set(keyOf(*record), record);
    std::vector<Ref<const T>> records;
    for (const auto& record : fresh) {
        const auto* there = known.find(keyOf(*record));
        records.push_back(there ? *there : record);
    }
    return records;
}

}  // namespace Kelmar::inline Hoardkeep
