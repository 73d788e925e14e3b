#include "rules/save/save_steps.h"

#include "engine/log.h"
#include "rules/account/cloud_saves.h"
#include "rules/account/community_controller.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/flow/notify_controller.h"
#include "rules/goals/achievement_controller.h"
#include "rules/goals/daily_limit_controller.h"
#include "rules/goals/daily_mission_controller.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/goals/main_mission_controller.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/items/treehouse_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/tv_drop_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/misc_data_controller.h"
#include "rules/shop/package_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/tower/adjusted_level_info.h"
#include "rules/tower/prestige_controller.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {

void SaveSteps::saving(ProfileData& data) {
    StatisticController::instance()->updateStatistics();
    NotifyController::instance()->saveNotifierDataToLocal(data);
    UserProfileController::instance()->saveUserProfileToLocal(data);
    Boosts::instance()->saveBoostsToLocal(data);
    StatisticController::instance()->saveStatisticToLocal(data);
    ShopController::instance()->savePurchaseDataToLocal(data);
    GachaController::instance()->saveGachaDataToLocal(data);
    InventoryController::instance()->saveInventoryDataToLocal(data);
    GalleryController::instance()->saveGalleryDataToLocal(data);
    AccessoriesController::instance()->saveAccessoriesDataToLocal(data);
    ChestController::instance()->saveChestDataToLocal(data);
    ExpeditionController::instance()->saveExpeditionDataToLocal(data);
    MiscDataController::instance()->saveMiscDataToLocal(data);
    PackageController::instance()->savePackageDataToLocal(data);
    DailyLimitController::instance()->saveDailyLimitDataToLocal(data);
    AchievementController::instance()->saveAchievementDataToLocal(data);
    MainMissionController::instance()->saveMainMissionDataToLocal(data);
    BountyMissionController::instance()->saveBountyMissionDataToLocal(data);
    DailyRewardController::instance()->saveDailyRewardDataToLocal(data);
    DailyMissionController::instance()->saveDailyMissionDataToLocal(data);
    CommunityController::instance()->saveCommunityDataToLocal(data);
    PrestigeController::instance()->savePrestigeDataToLocal(data);
    TreehouseController::instance()->saveTreehouseDataToLocal(data);
    CloudSaves::instance()->saveAccountToLocal(data);
}

void SaveSteps::loading(const ProfileData& data) {
    CloudSaves::instance()->loadAccountFromLocal(data);
    ShopController::instance()->loadPurchaseDataFromLocal(data);
    InventoryController::instance()->loadInventoryDataFromLocal(data);
    UserProfileController::instance()->loadUserProfileFromLocal(data);
    Boosts::instance()->loadBoostsFromLocal(data);
    StatisticController::instance()->loadStatisticFromLocal(data);
    GachaController::instance()->loadGachaDataFromLocal(data);
    GalleryController::instance()->loadGalleryDataFromLocal(data);
    AccessoriesController::instance()->loadAccessoriesDataFromLocal(data);
    PackageController::instance()->loadPackageDataFromLocal(data);  // some offers are for those who lack something
    AchievementController::instance()->loadAchievementDataFromLocal(data);
    ChestController::instance()->loadChestDataFromLocal(data);
    ExpeditionController::instance()->loadExpeditionDataFromLocal(data);
    MiscDataController::instance()->loadMiscDataFromLocal(data);
    DailyLimitController::instance()->loadDailyLimitDataFromLocal(data);
    DailyRewardController::instance()->loadDailyRewardDataFromLocal(data);
    DailyMissionController::instance()->loadDailyMissionDataFromLocal(data);
    CommunityController::instance()->loadCommunityDataFromLocal(data);
    PrestigeController::instance()->loadPrestigeDataFromLocal(data);
    MainMissionController::instance()->loadMainMissionDataFromLocal(data);  // looks at all that the player has
    TreehouseController::instance()->loadTreehouseDataFromLocal(data);
    BountyMissionController::instance()->loadBountyMissionDataFromLocal(data);
    NotifyController::instance()->loadNotifierDataFromLocal(data);
    UserProfileController::instance()->loadMapIDFromLocal(data);
}

void SaveSteps::afterLoading() {
    AdjustedFactors::allChanged();
    TVDropController::instance()->initAfterLoad();
    GachaController::instance()->initAfterLoad();
    DailyMissionController::instance()->initAfterLoad();
    AchievementController::instance()->lookAtRewards();
    ExpeditionController::instance()->unlock.initAfterLoad();
    BountyMissionController::instance()->unlock.initAfterLoad();
    StatisticController::instance()->updateStatistics();
}

// A screen that still follows the old game may stumble when that goes. The next save is none the worse for it.
void SaveSteps::resetting() {
    static constexpr void (*steps[])() = {
        [] { ExpeditionController::instance()->unlock.stopWatching(); },
        [] { BountyMissionController::instance()->unlock.stopWatching(); },
        [] { NotifyController::instance()->resetNotifierData(); },
        [] { MainMissionController::instance()->reset(); },
        [] { UserProfileController::instance()->resetUserProfileData(); },
        [] { Boosts::instance()->resetBoosts(); },
        [] { InventoryController::instance()->resetInventoryData(); },
        [] { GalleryController::instance()->resetGalleryData(); },
        [] { ShopController::instance()->resetPurchaseData(); },
    };
    for (const auto step : steps) engine::guarded(nullptr, step);
}

}  // namespace Kelmar::inline Hoardkeep
