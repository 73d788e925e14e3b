/*
 * Keeps a record for each row of the achievement table and raises its progress as the game goes
 * on. measure() reads the present value behind a type, and the callbacks set up by
 * registerAchievement() lead back to it through updateProgressIfHigher(). The stored records feed
 * waitingRewards_, whose changes set the achievement badge. Loading drops the old callbacks,
 * merges table and save, measures once and registers again, so whatever measure() reads has to be
 * loaded before.
 */
#include "rules/goals/achievement_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/localized_exception.h"
#include "observable/map/reconcile.h"
#include "observable/monitors.h"
#include "observable/seq/operators.h"
#include "rules/flow/notify_controller.h"
#include "rules/goals/progress.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/info_util.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"
#include "rules/tower/statistic_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Type = AchievementType;

// An empty map gives 0.
template <class Records>
int highestLevel(const Records& records) {
    int highest = 0;
    for (const auto& [key, record] : *records) highest = std::max(highest, record->level);
    return highest;
}

template <class Records, class Test>
int countWhere(const Records& records, Test test) {
    int count = 0;
    for (const auto& [key, record] : *records) count += test(*record);
    return count;
}

// Each case gives the total as it stands now, not a change, so a later look makes up for a missed
// one unless the value has fallen in between. The id picks a CurrencyType by name for
// CurrentSoftCurrency and a world for WorldProgress.
BigInt measure(Type type, const std::string& id) {
    const auto& profile = *UserProfileController::instance();
    switch (type) {
        case Type::BankLevel:
            return highestLevel(profile.bankRecordMap);
        case Type::ElevatorLevel:
            return highestLevel(profile.elevatorRecordMap);
        case Type::DragonLevel:
            return highestDragonLevel();
        case Type::UniqueDragons:
            return GalleryController::instance()->collectionSet->count();
        case Type::CurrentSoftCurrency:
            return profile.currencyMap->at(EnumExtension::parseAsEnum<CurrencyType>(id));
        case Type::UnlockedWorld:
            return countWhere(profile.worldRecordMap, [](const WorldRecord& world) { return world.unlocked; });
        case Type::LoginDay:
            return StatisticController::instance()->getStatistic<int>(StatisticController::TOTAL_LOGIN_DAY);
        case Type::UniqueWeapons:
            return countWhere(AccessoriesController::instance()->accessoriesMap,
                              [](const AccessoriesItem& accessory) { return !accessory.isLocked(); });
        case Type::WorldProgress:
            return profile.unlockedFloorRecordByWorldMap->at(id)->count();
    }
    throw ArgumentError("Not Implemented Achievement Type: " + toText(type) + " id: " + id);
}

}  // namespace

// With an empty id the key is the bare type name, such as BankLevel. Rows that share a type need
// their id to stay apart.
std::string AchievementInfo::getKey(AchievementType type, const std::string& id) {
    return id.empty() ? toText(type) : InfoUtil::genKey(type, id);
}

AchievementInfoManager::AchievementInfoManager() : ExcelConfigInfoManager(&AchievementInfo::key) {}

AchievementController::AchievementController()
    : unclearedAchievementSeq(Observable::filterBy(achievements_->values(),
                                                   [](const Record& achievement) { return !achievement->cleared(); })),
      waitingRewards_(Observable::filterBy(achievements_->values(),
                                           [](const Record& achievement) { return achievement->canClaim(); })) {
    rewardRegs_ += waitingRewards_->onAdded().register_([this](const auto&...) { lookAtRewards(); });
    // Only the last removal can put the badge out: of two waiting rewards, the first to go leaves
    // a count of 1 and nothing happens, the second leaves 0.
    rewardRegs_ += waitingRewards_->onRemoved().register_([this](const auto&...) {
        if (waitingRewards_->count() == 0) lookAtRewards();
    });
}

// Pays the level after lastClaimedIndex: at -1 that is progress[0]. With three levels an index of
// 2 means cleared, and canClaim() refuses before levelInfo() could reach past the end.
Validation<Ref<const IReward>> AchievementController::claimReward(const std::string& key) {
    const Record achievement = achievements_->at(key);
    if (!achievement->canClaim()) return LocalizedException("Exception_ClaimReward_RequirementNotMet");
    const auto given = RewardDispatcher::dispatch(achievement->levelInfo().getReward());
    // The index moves only once the reward is given, so a failed dispatch leaves the level open
    // for another try.
    if (!given.hasException()) achievements_->update(key, [](AchievementRecord& paid) { ++paid.lastClaimedIndex; });
    return given;
}

void AchievementController::lookAtRewards() {
    NotifyController::instance()->setNotifier(NotifyController::ACHIEVEMENT, waitingRewards_->count() > 0);
}

// An equal or lower value writes nothing. For a currency that rose to 500 and was spent down to
// 100, progressValue stays at 500.
void AchievementController::updateProgressIfHigher(const std::string& key) {
    const Record& achievement = achievements_->at(key);
    const BigInt progress = measure(achievement->type, achievement->id);
    if (progress > achievement->progressValue)
        achievements_->update(key, [&](AchievementRecord& better) { better.progressValue = progress; });
}

Ref<Registration> AchievementController::registerAchievement(const AchievementRecord& achievement) {
    // The key is copied because the callback outlives this call; it looks the record up anew each
    // time.
    const auto look = [this, key = achievement.key()] { updateProgressIfHigher(key); };
    // For types that count only while playerActs() holds. LoginDay and WorldProgress take the
    // plain look instead.
    const auto lookWhilePlaying = [look] {
        if (playerActs()) look();
    };
    const auto& profile = *UserProfileController::instance();
    switch (achievement.type) {
        case Type::BankLevel:
            return Observable::onAnyChange(*profile.bankRecordMap, lookWhilePlaying);
        case Type::ElevatorLevel:
            return Observable::onAnyChange(*profile.elevatorRecordMap, lookWhilePlaying);
        case Type::DragonLevel:
            return Observable::onAnyChange(*InventoryController::instance()->dragonMap, lookWhilePlaying);
        case Type::UniqueDragons:
            return Observable::onAnyChange(*GalleryController::instance()->collectionSet, lookWhilePlaying);
        case Type::CurrentSoftCurrency:
            return Observable::monitor(*profile.currencyMap, EnumExtension::parseAsEnum<CurrencyType>(achievement.id),
                                       lookWhilePlaying);
        case Type::UnlockedWorld:
            return Observable::onAnyChange(*profile.worldRecordMap, lookWhilePlaying);
        case Type::LoginDay:
            return Observable::monitor(*StatisticController::instance()->statistics,
                                       StatisticController::TOTAL_LOGIN_DAY, look);
        case Type::UniqueWeapons:
            return Observable::onAnyChange(*AccessoriesController::instance()->accessoriesMap, lookWhilePlaying);
        case Type::WorldProgress:
            return profile.unlockedFloorRecordByWorldMap->at(achievement.id)
                ->onAdded()
                .register_([look](const auto&...) { look(); });
    }
    throw ArgumentError("Not Implemented Achievement Type: " + toText(achievement.type));
}

void AchievementController::saveAchievementDataToLocal(ProfileData& profile) const {
    for (const auto& [key, achievement] : *achievements_) profile.Achievement.push_back(achievement);
}

void AchievementController::loadAchievementDataFromLocal(const ProfileData& profile) {
    // Comes first so that no old callback runs during the reload or beside the new ones after it.
    progressRegs_.unregister();
    std::vector<Record> achievements;
    for (const auto& info : AchievementInfoManager::instance()->allValues())
        achievements.push_back(std::make_shared<const AchievementRecord>(info->type, info->id));
    achievements = edited(
        completed(achievements, profile.Achievement, &AchievementRecord::key), [](AchievementRecord& achievement) {
            const int last = static_cast<int>(achievement.info()->progress.size()) - 1;
            // The table may have fewer levels than the save knows: an index of 4 with three levels
            // becomes 2, which is cleared. Without levels last is -1, so the bounds still hold.
            achievement.lastClaimedIndex = std::clamp(achievement.lastClaimedIndex, -1, last);
            // Counts what was reached unnoticed, and keeps a saved best that is above the present
            // value.
            achievement.progressValue = std::max(achievement.progressValue, measure(achievement.type, achievement.id));
        });
    Observable::replaceAll(achievements_, achievements);
    // Follows the storing because the callbacks find their record by key. A cleared achievement
    // has no level left to reach.
    for (const Record& achievement : achievements)
        if (!achievement->cleared()) progressRegs_ += registerAchievement(*achievement);
}

}  // namespace Kelmar::inline Hoardkeep
