/*
 * Names the config tables in one place and hands out their loaders as a plain list, for whoever
 * loads them. Each call builds a new list, with pointers to the shared managers.
 */
#include "rules/features.h"

#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/texts/help_info.h"
#include "rules/texts/localization.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/egg_info.h"
#include "rules/tower/elevator_info.h"
#include "rules/tower/prestige_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

template <class... Table>
std::vector<IConfigInfoLoader*> tables() {
    // The pointers do not keep the managers alive; the singletons have to.
    return {Table::instance().get()...};
}

}  // namespace

std::vector<IConfigInfoLoader*> configTables() {
    // The order written here is the order of the result, so a table that must load earlier has to
    // stand earlier.
    return tables<BankLevelInfoManager, BankManagerInfoManager, ElevatorLevelInfoManager, ElevatorManagerInfoManager,
                  EggLevelInfoManager, EggRowInfoManager, DragonInfoManager, DragonLevelInfoManager,
                  DragonTalentInfoManager, WorldInfoManager, GachaInfoManager, PrestigeInfoManager,
                  TreehouseInfoManager, AccessoriesInfoManager, AccessoriesLevelInfoManager, LocalizationInfoManager,
                  ChestInfoManager, HelpInfoManager, TowerPriceInfoManager, DailyLimitInfoManager,
                  BountyMissionInfoManager, RarityDpsInfoManager>();
}

}  // namespace Kelmar::inline Hoardkeep
