#pragma once

#include <string>
#include <vector>

#include "core/date_time.h"
#include "core/ordered_map.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/save/misc_record.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The player's whole progress as one document. Its members stand in the file in this order and under these very names,
// so neither may change. Each belongs to one controller, which writes it when the game is saved and reads it back; what
// is put in here is never edited again, since it is written while the game plays on.
struct ProfileData {
    std::string Version = "0.0.0";  // of the game that saved it
    DateTime TimeStamp;
    std::vector<Ref<const TreehouseRecord>> Treehouse;
    OrderedMap<std::string, int> GachaRecord;
    std::vector<std::string> Collection;
    std::string CurrentMap = "1";
    std::string TutorialProgress = "None";
    int UnlockedAwaken = 0;
    OrderedMap<ChestTier, int> Chest;
    std::vector<Ref<const AccessoriesItem>> Accessories;
    OrderedMap<AccessoriesType, std::string> ActiveAccessories;
    OrderedMap<DailyLimitType, int> DailyLimit;
    OrderedMap<std::string, int> ProductBought;
    std::vector<std::string> Notifier;
    MiscRecord miscRecord;
};
BOOST_DESCRIBE_STRUCT(ProfileData, (),
                      (Version, TimeStamp, Treehouse, GachaRecord, Collection, CurrentMap, TutorialProgress,
                       UnlockedAwaken, Chest, Accessories, ActiveAccessories, DailyLimit, ProductBought, Notifier,
                       miscRecord))

}  // namespace Kelmar::inline Hoardkeep
