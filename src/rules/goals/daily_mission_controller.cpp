/*
 * Counts what the player does today towards one mission for each row of the table. Callbacks from
 * the other controllers pass amounts to incrementProgress(), which stops listening once the target
 * is reached. begin() sets up the records and callbacks both for a loaded game and, with nothing
 * saved, for a new day. initAfterLoad() has to follow the load, because its day callback compares
 * with the lastLook_ set there.
 */
#include "rules/goals/daily_mission_controller.h"

#include "core/localized_exception.h"
#include "observable/map/reconcile.h"
#include "observable/monitors.h"
#include "observable/seq/operators.h"
#include "online/synchronized_time.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/flow/notify_controller.h"
#include "rules/goals/progress.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/save/saved_records.h"

namespace Kelmar::inline Hoardkeep {

DailyMissionInfoManager::DailyMissionInfoManager() : ExcelConfigInfoManager(&DailyMissionInfo::type) {}

DailyMissionController::DailyMissionController()
    : rewardWaits_(Observable::any(missions_->values(), [](const Record& mission) { return mission->canClaim(); })) {
    rewardReg_ = Observable::onAnyChange(*rewardWaits_, [this] { lookAtRewards(); });
}

Validation<Ref<const IReward>> DailyMissionController::claimReward(DailyMissionType type) {
    const Record mission = missions_->at(type);
    if (!mission->canClaim()) return LocalizedException("Exception_ClaimReward_RequirementNotMet");
    const auto given = RewardDispatcher::dispatch(mission->info()->getReward());
    // Marked only after the reward was given, so a failed dispatch can be tried again. From then
    // on canClaim() is false and a second claim fails.
    if (!given.hasException()) missions_->update(type, [](DailyMissionRecord& paid) { paid.claimed = true; });
    return given;
}

void DailyMissionController::lookAtRewards() {
    // Without synchronized time the badge stays off even if a reward waits.
    NotifyController::instance()->setNotifier(NotifyController::DAILY_MISSION,
                                              rewardWaits_->content() && SynchronizedTime::isSync());
}

// Progress

Ref<Registration> DailyMissionController::registerDailyMission(DailyMissionType type) {
    const auto add = [this, type](int amount) {
        if (playerActs()) incrementProgress(type, amount);
    };
    // Counts the levels gained, not the updates: from level 3 to 7 adds 4. An update that leaves
    // the level alone adds 0, which incrementProgress() drops.
    const auto addLevels = [add](const auto&, const auto& record, const auto& before) {
        add(record->level - before->level);
    };
    auto& profile = *UserProfileController::instance();
    switch (type) {
        case DailyMissionType::LevelUpDragon:
            return InventoryController::instance()->dragonMap->onUpdated().register_(addLevels);
        case DailyMissionType::LevelUpBank:
            return profile.bankRecordMap->onUpdated().register_(addLevels);
        case DailyMissionType::LevelUpElevator:
            return profile.elevatorRecordMap->onUpdated().register_(addLevels);
        case DailyMissionType::CollectIdleCash:
            return profile.onCollectCash().register_([add] { add(1); });
        case DailyMissionType::ApplyBoost:
            return onBoostUsed([add] { add(1); });
        case DailyMissionType::ClearBountyMission:
            // The bool turns into 1 for a mission won and 0 otherwise, and 0 is ignored.
            return BountyMissionController::instance()->onCompleteBountyMission.register_(
                [add](bool won) { add(won); });
    }
    throw ArgumentError("There is no daily mission " + toText(type));
}

// Progress may end above the target: with a target of 10, 9 and a gain of 4 make 13. That clears
// the mission, and its callback is removed, so later gains no longer count.
void DailyMissionController::incrementProgress(DailyMissionType type, int amount) {
    if (amount <= 0) return;
    missions_->update(type, [amount](DailyMissionRecord& mission) { mission.progressValue += amount; });
    if (missions_->at(type)->cleared()) progressRegs_.unregister(type);
}

// Days and saves

void DailyMissionController::begin(const std::vector<Record>& saved) {
    std::vector<Record> missions;
    for (const auto& info : DailyMissionInfoManager::instance()->allValues())
        missions.push_back(std::make_shared<const DailyMissionRecord>(info->type));
    // On a new day saved is empty and the fresh records stay as they are, with no progress and
    // unclaimed.
    missions = completed(missions, saved, &DailyMissionRecord::type);
    Observable::replaceAll(missions_, missions);
    // Callbacks left from the day or game before would count each action twice beside the new
    // ones.
    progressRegs_.unregister();
    for (const Record& mission : missions)
        if (!mission->cleared()) progressRegs_.addRegistration(mission->type(), registerDailyMission(mission->type()));
}

void DailyMissionController::saveDailyMissionDataToLocal(ProfileData& profile) const {
    for (const auto& [type, mission] : *missions_) profile.DailyMission.push_back(mission);
}

void DailyMissionController::loadDailyMissionDataFromLocal(const ProfileData& profile) {
    begin(profile.DailyMission);
    lastLook_ = profile.TimeStamp;
}

// Once the saved badges are there. A reward that became ready without the network gets its own with the server's
// answer.
void DailyMissionController::initAfterLoad() {
    dayReg_ = SynchronizedTime::registerOnDay([this] {
        // A new day also discards rewards that were earned but not claimed.
        if (SynchronizedTime::isNewDay(lastLook_)) begin({});
        // Needed on the same day too: the synchronization may have changed while rewardWaits_ did
        // not, and then nothing else would set the badge.
        lookAtRewards();
    });
}

}  // namespace Kelmar::inline Hoardkeep
