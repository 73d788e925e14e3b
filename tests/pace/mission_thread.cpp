#include "tests/pace/mission_thread.h"

#include "core/extensions/enum_extension.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/campaigns/expedition_controller.h"
#include "rules/goals/achievement_controller.h"
#include "rules/goals/daily_mission_controller.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/goals/main_mission_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/gacha_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

InventoryController& inventory() { return *InventoryController::instance(); }

// The values of this moment, for walks that change the map.
template <class K, class V>
std::vector<V> listOf(const Ref<Map<K, V>>& records) {
    std::vector<V> list;
    for (const auto& [key, record] : *records) list.push_back(record);
    return list;
}

void useItem(const std::string& kind) {
    if (kind == "Boost") {
        if (const auto boosts = listOf(inventory().boostItemMap); !boosts.empty())
            inventory().useBoost(boosts[0]->multiplier(), boosts[0]->duration());
    } else if (const auto cash = listOf(inventory().instantCashItemMap); !cash.empty()) {
        inventory().useInstantCash(cash[0]->duration);
    }
}

void openChest() {
    for (const ChestTier tier : EnumExtension::getValuesAs<ChestTier>())
        if (ChestController::instance()->hasChestTier(tier))
            for (const auto& found : ChestController::instance()->openChest(tier))
                AccessoriesController::instance()->addAccessoriesCount(found.info->itemId, found.count);
}

void hire(const std::string& gachaID) {
    if (!GachaController::instance()->gachaMap->containsKey(gachaID)) GachaController::instance()->hireManager(gachaID);
}

void goOnExpedition() {
    auto& expeditions = *ExpeditionController::instance();
    if (!expeditions.unlock.unlocked()) return;
    if (const auto active = expeditions.activeExpeditionSeq->tryGetContent()) {
        if ((*active)->isEnded()) expeditions.redeemExpedition();
    } else {
        expeditions.startExpedition(*expeditions.expeditionRecordsSeq->at(0));
    }
}

void winBountyFight() {
    auto& bounties = *BountyMissionController::instance();
    if (bounties.unlock.unlocked() && !bounties.useTicket().hasException())
        bounties.completeBountyMission(Difficulty::easy, true);
}

void learnTalent() {
    auto& gallery = *GalleryController::instance();
    for (const auto& dragon : listOf(inventory().dragonMap))
        for (const auto& talent : listOf(gallery.getTalentMap(dragon->dragonInfo()->dragonIndex)))
            gallery.levelUpTalent(talent->type, talent->tier, talent->dragonIndex);
}

void transformDragon() {
    if (const auto idle = listOf(inventory().availableDragonMap); !idle.empty())
        inventory().transformDragons({idle[0]->itemID});
}

// What a player does for a mission who only levels, builds and hatches otherwise.
void help(const MainMissionInfo& mission) {
    switch (mission.type) {
        case MainMissionType::UseItem:
            return useItem(mission.parameter());
        case MainMissionType::ActivateSkill:
            for (const auto& character : listOf(inventory().characterMap))
                if (character->skillState == SkillState::ready) inventory().invokeCharacterSkill(character->itemID);
            return;
        case MainMissionType::OpenChest:
            return openChest();
        case MainMissionType::Gacha:
            return hire(mission.parameter());
        case MainMissionType::ClearExpedition:
            return goOnExpedition();
        case MainMissionType::ClearBountyMission:
            return winBountyFight();
        case MainMissionType::LevelUpTalent:
            return learnTalent();
        case MainMissionType::SoulTransform:
            return transformDragon();
        default:
            return;
    }
}

}  // namespace

void MissionThread::follow(TimeSpan now) {
    claimWhatWaits();
    auto& missions = *MainMissionController::instance();
    const auto& current = missions.currentMission->getValue();
    if (current && !current->cleared()) help(*current->info());
    while (!missions.claimReward().hasException()) done_.push_back(now);
}

void MissionThread::claimWhatWaits() {
    DailyRewardController::instance()->claimDailyReward(DailyRewardType::Standard);
    for (const auto& mission : listOf(DailyMissionController::instance()->dailyMissionMap))
        if (mission->canClaim()) DailyMissionController::instance()->claimReward(mission->type());
    for (const auto& achievement : listOf(AchievementController::instance()->achievementMap))
        if (achievement->canClaim()) AchievementController::instance()->claimReward(achievement->key());
}

TimeSpan MissionThread::when(int missionId) const {
    const auto index = static_cast<std::size_t>(missionId - 1);
    return index < done_.size() ? done_[index] : TimeSpan::maximum();
}

int MissionThread::longest() const {
    int longest = 1;
    const auto length = [this](int id) { return id > 1 ? when(id) - when(id - 1) : when(id); };
    for (int id = 2; id <= static_cast<int>(done_.size()); ++id)
        if (length(id) > length(longest)) longest = id;
    return longest;
}

}  // namespace Kelmar::inline Hoardkeep
