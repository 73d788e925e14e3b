/*
 * Gathers the loaders of the listed tables and joins their loading into one future. The
 * constructor fixes the list and its order; `load` calls each loader once and keeps the joined
 * future, which later calls receive.
 */
#include "rules/config_data_loader.h"

#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/goals/achievement_controller.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/goals/daily_mission_controller.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/goals/main_mission_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/shop/package_controller.h"
#include "rules/shop/subscription_info.h"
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
    // A braced list is evaluated from left to right, so the order of the template arguments is the
    // order of the loaders. The raw pointers own nothing: the managers must outlive the list.
    return {Table::instance().get()...};
}

}  // namespace

// In the order in which they are loaded.
ConfigDataLoader::ConfigDataLoader()
    : loaders_(
          tables<BankLevelInfoManager, BankManagerInfoManager, ElevatorLevelInfoManager, ElevatorManagerInfoManager,
                 EggLevelInfoManager, EggRowInfoManager, DragonInfoManager, DragonLevelInfoManager,
                 DragonTalentInfoManager, WorldInfoManager, GachaInfoManager, ProductInfoManager,
                 SubscriptionInfoManager, DailyRewardInfoManager, PrestigeInfoManager, TreehouseInfoManager,
                 AccessoriesInfoManager, AccessoriesLevelInfoManager, LocalizationInfoManager, ChestInfoManager,
                 ExpeditionInfoManager, HelpInfoManager, PackageInfoManager, TowerPriceInfoManager,
                 AchievementInfoManager, MainMissionInfoManager, BountyMissionInfoManager, RarityDpsInfoManager,
                 DailyMissionInfoManager, DailyLimitInfoManager>()) {}

Ref<FutureWithProgress<bool>> ConfigDataLoader::load(const Ref<IAssetStorage>& storage, bool buildBytes) {
    // The first call decides: a later one with another storage or another `buildBytes` still gets
    // the first future. Nothing here resets it, so a failed load is kept as well.
    if (loading_) return loading_;
    std::vector<Ref<FutureWithProgress<bool>>> tables;
    // Calls the loaders in list order without waiting for one before asking the next.
    for (IConfigInfoLoader* table : loaders_) tables.push_back(table->loadConfig(storage, buildBytes));
    // The tables' own values are dropped; what counts is that their futures succeed.
    loading_ = FutureWithProgress<>::sequence(tables)->map([](const std::vector<bool>&) { return true; });
    return loading_;
}

}  // namespace Kelmar::inline Hoardkeep
