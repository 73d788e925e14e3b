/*
 * Runs a chain of missions with one current record, which is empty at the end. Loading and
 * claiming both go through begin(), which measures what is already reached and, if the target is
 * still ahead, subscribes to the one source that can move it. Some types are measured, so their
 * progress follows a value held elsewhere; the others count events from the moment they begin.
 * Both ways end in updateMainMissionRecord(), which publishes a new record and drops the
 * subscription once the target is reached.
 */
#include "rules/goals/main_mission_controller.h"

#include "core/extensions/enum_extension.h"
#include "core/localized_exception.h"
#include "observable/monitors.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/goals/progress.h"
#include "rules/items/chest_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "rules/tower/prestige_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Type = MainMissionType;

const UserProfileController& profile() { return *UserProfileController::instance(); }
const InventoryController& inventory() { return *InventoryController::instance(); }

template <class E>
E parameterAs(const MainMissionInfo& mission) {
    return EnumExtension::parseAsEnum<E>(mission.parameter());
}

// What the player has reached. None for missions that count what happens from now on.
std::optional<BigInt> measure(const MainMissionInfo& mission) {
    const std::string which = mission.parameter();
    // The types listed here must match those that registerMainMission() serves with its look
    // callback, since that one dereferences the result without checking it. The types left to the
    // default are counted with add instead.
    switch (mission.type) {
        case Type::LevelUpDragon:
            return highestDragonLevel();
        case Type::LevelUpBank:
            return profile().bankRecordMap->at(which)->level;
        case Type::LevelUpElevator:
            return profile().elevatorRecordMap->at(which)->level;
        case Type::UnlockFloor:
            return profile().unlockedFloorRecordByWorldMap->at(which)->count();
        case Type::UnlockWorld:
            return profile().worldRecordMap->at(which)->unlocked;
        case Type::Gacha:
            return GachaController::instance()->getGachaCount(which);
        case Type::CollectCurrency:
            return profile().currencyMap->at(parameterAs<CurrencyType>(mission));
        case Type::Prestige:
            return PrestigeController::instance()->getPrestigeLevel(parameterAs<Awaken>(mission));
        case Type::LevelUpTalent:
            return GalleryController::instance()->getTotalTalentLevel();
        default:
            return {};
    }
}

// Two overloads let onUsed() work on maps of plain numbers as well as maps of stacks. A null stack
// counts as 0, so one that was removed altogether still gives its full former quantity as used.
int countOf(int count) { return count; }
template <class Stack>
int countOf(const Ref<const Stack>& stack) {
    return stack ? stack->quantity : 0;
}

// Calls with how much less there is of something after each use.
template <class Stacks>
Ref<Registration> onUsed(const Stacks& stacks, Procedure<int> act) {
    // Going from 5 to 3 calls act with 2. A gain gives a negative difference and is ignored, as is
    // a change while a game is loaded or reset.
    return Observable::onAnyChange(*stacks, [act](const auto&, const auto& now, const auto& before) {
        if (const int used = countOf(before) - countOf(now); used > 0 && playerActs()) act(used);
    });
}

}  // namespace

MainMissionInfoManager::MainMissionInfoManager() : ExcelConfigInfoManager(&MainMissionInfo::missionId) {}

Validation<bool> MainMissionController::claimReward() {
    const Ref<const MainMissionRecord> mission = currentMission_->getValue();
    if (!mission || !mission->cleared()) return LocalizedException("Exception_ClaimReward_RequirementNotMet");
    // The reward is handed out before the next mission begins, so whatever it gives is already
    // part of what begin() measures. If it fails, the current mission stays and can be claimed
    // again.
    const auto given = RewardDispatcher::dispatch(mission->info()->getReward());
    if (given.hasException()) return given.exception();
    // Ids have to follow each other without a gap, because the first one missing from the table
    // ends the chain.
    begin(MainMissionRecord(mission->missionId + 1));
    return static_cast<bool>(currentMission_->getValue());
}

void MainMissionController::begin(const MainMissionRecord& mission) {
    // The old subscription goes first, or its events would count towards the new mission.
    progressReg_ = {};
    if (!mission.isValid()) return currentMission_->setValue({});
    const auto begun = std::make_shared<MainMissionRecord>(mission);
    // A record that was already cleared is not measured again, so spending the currency afterwards
    // doesn't take the claim away. For an uncleared one the measured value replaces the saved
    // progress, while a counting mission has no measure and keeps what was saved.
    if (!begun->cleared()) begun->progressValue = measure(*begun->info()).value_or(begun->progressValue);
    // The check is repeated because measuring may just have reached the target, and then there is
    // nothing left to listen for.
    if (!begun->cleared()) progressReg_ = registerMainMission(*begun->info());
    currentMission_->setValue(begun);
}

Ref<Registration> MainMissionController::registerMainMission(const MainMissionInfo& mission) {
    // The mission is captured by value, because the callback outlives the reference that was
    // passed in.
    const auto look = [this, info = mission] { updateProgressIfHigher(*measure(info)); };
    const auto add = [this](int amount) { incrementProgress(amount); };
    const std::string which = mission.parameter();
    switch (mission.type) {
        case Type::LevelUpDragon:
            return Observable::onAnyChange(*inventory().dragonMap, look);
        case Type::LevelUpBank:
            return Observable::monitor(*profile().bankRecordMap, which, look);
        case Type::LevelUpElevator:
            return Observable::monitor(*profile().elevatorRecordMap, which, look);
        case Type::UnlockFloor:
            return profile().unlockedFloorRecordByWorldMap->at(which)->onAdded().register_(
                [look](const auto&...) { look(); });
        case Type::UnlockWorld:
            return Observable::monitor(*profile().worldRecordMap, which, look);
        case Type::Gacha:
            return Observable::monitor(*GachaController::instance()->softGachaMap, which, look);
        case Type::CollectCurrency:
            return Observable::monitor(*profile().currencyMap, parameterAs<CurrencyType>(mission), look);
        case Type::Prestige:
            return Observable::monitor(*PrestigeController::instance()->prestigeLevelMap, parameterAs<Awaken>(mission),
                                       look);
        case Type::LevelUpTalent:
            return Observable::onAnyChange(*GalleryController::instance()->talentRecordMap, look);
        // The parameter is compared with the enum's text, and a kind of item without a branch here
        // throws as soon as its mission begins.
        case Type::UseItem:
            if (which == toText(InventoryItemType::Boost)) return onBoostUsed([add] { add(1); });
            if (which == toText(InventoryItemType::InstantCash)) return onUsed(inventory().instantCashItemMap, add);
            throw ArgumentError("Nobody uses " + which);
        case Type::ActivateSkill:
            return inventory().characterMap->onUpdated().register_(
                [add](const Guid&, const Ref<const CharacterItem>& now, const Ref<const CharacterItem>& before) {
                    // A character is updated for other reasons too, so only a changed skill time
                    // counts as a use.
                    if (now->lastSkillInvokedTime != before->lastSkillInvokedTime) add(1);
                });
        case Type::OpenChest:
            return onUsed(ChestController::instance()->chestMap, add);
        case Type::ClearExpedition:
            return ExpeditionController::instance()->onRedeemExpedition.register_([add] { add(1); });
        case Type::ClearBountyMission:
            return BountyMissionController::instance()->onCompleteBountyMission.register_([add](bool won) {
                if (won) add(1);
            });
        case Type::Awaken:
            return inventory()
                .dragonAwakenGroup->at(parameterAs<Awaken>(mission))
                ->onAdded()
                .register_([add](const auto&...) { add(1); });
        case Type::SoulTransform:
            // The growth of a stack is added, not the number of changes: from 2 to 5 adds 3, and a
            // new stack counts from 0.
            return BulkChangeExtension::registerNewValue(
                *inventory().specificDragonSoulItemMap,
                [add](int, const auto& now, const auto& before) { add(countOf(now) - countOf(before)); });
    }
    throw ArgumentError("There is no main mission " + toText(mission.type));
}

// Progress never falls while a mission runs: with 120 reached, a drop of the currency to 80 is
// ignored, and only a value above 120 is stored.
void MainMissionController::updateProgressIfHigher(const BigInt& progress) {
    if (progress > currentMission_->getValue()->progressValue) updateMainMissionRecord(progress);
}
void MainMissionController::incrementProgress(int amount) {
    updateMainMissionRecord(currentMission_->getValue()->progressValue + amount);
}

// The published record is const and shared with observers, so a changed copy replaces it. Progress
// may overshoot, as 9 and 3 more make 12 for a target of 10; after that it stands still until the
// reward is claimed.
void MainMissionController::updateMainMissionRecord(const BigInt& progress) {
    const auto mission = std::make_shared<MainMissionRecord>(*currentMission_->getValue());
    mission->progressValue = progress;
    if (mission->cleared()) progressReg_ = {};
    currentMission_->setValue(mission);
}

void MainMissionController::saveMainMissionDataToLocal(ProfileData& data) const {
    const auto& mission = currentMission_->getValue();
    // An id behind the last one stands for the end of the way.
    const int missions = static_cast<int>(MainMissionInfoManager::instance()->allValues().size());
    // With 40 missions the end is saved as 41. Loading finds no such id and leaves the mission
    // empty again, but if the table has grown by then, the player goes on with number 41.
    data.MainMission = mission ? *mission : MainMissionRecord(missions + 1);
}

// begin() reads the banks, currencies, gachas and other sources right away, so these have to be
// loaded before.
void MainMissionController::loadMainMissionDataFromLocal(const ProfileData& data) { begin(data.MainMission); }

}  // namespace Kelmar::inline Hoardkeep
