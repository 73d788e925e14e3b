/*
 * Fills the empty parts of a profile from the tables and enumerations, so that a new player starts
 * with a full set of records.
 */
#include "rules/save/profile_data.h"

#include "rules/tower/egg_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// One record per world, but only into an empty list: a single saved record is enough to leave it
// untouched.
template <class T>
void addForEachWorld(ProfileData::Records<T>& records) {
    if (!records.empty()) return;
    for (const auto& world : WorldInfoManager::instance()->allValues())
        records.push_back(std::make_shared<const T>(world->worldID));
}

template <class K, class V>
void addAllKeys(OrderedMap<K, V>& amounts) {
    if (!amounts.empty()) return;
    for (const auto& key : enumerationOf<K>().members) amounts.add(static_cast<K>(key.value), 0);
}

}  // namespace

void ProfileData::complete() {
    addAllKeys(Currency);
    addAllKeys(Chest);
    addForEachWorld(Worlds);
    addForEachWorld(Banks);
    addForEachWorld(Elevators);
    // Floors are the product of worlds and egg rows, world by world: 2 worlds with 3 rows give 6
    // records.
    if (Floors.empty())
        for (const auto& world : WorldInfoManager::instance()->allValues())
            for (const auto& egg : EggRowInfoManager::instance()->allValues())
                Floors.push_back(std::make_shared<const FloorRecord>(world->worldID, egg->row, egg->blockage));
}

}  // namespace Kelmar::inline Hoardkeep
