#include "tests/pace/pastimes.h"

#include "core/extensions/enum_extension.h"
#include "engine/engine.h"
#include "online/synchronized_time.h"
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
#include "rules/items/treehouse_controller.h"
#include "rules/money/boosts.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/misc_data_controller.h"
#include "rules/shop/package_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/tower/upgrade_target.h"

namespace Kelmar::inline Hoardkeep {
namespace {

constexpr int treatPrice = 300;  // gems for something special

InventoryController& inventory() { return *InventoryController::instance(); }

// The values of this moment, for walks that change the map.
template <class K, class V>
std::vector<V> listOf(const Ref<Map<K, V>>& records) {
    std::vector<V> list;
    for (const auto& [key, record] : *records) list.push_back(record);
    return list;
}

int gems() { return UserProfileController::instance()->currencyMap->at(CurrencyType::HardCurrency).convert_to<int>(); }

bool buy(const std::string& productId) {
    return ShopController::instance()->initiatePurchase(ProductInfoManager::instance()->get(productId))->isSuccess();
}

void takePresents() {
    auto& calendars = *DailyRewardController::instance();
    if (calendars.dailyRewardNotifierCheckSeq->content()) calendars.claimDailyReward(DailyRewardType::Standard);
    for (const auto& mission : listOf(DailyMissionController::instance()->dailyMissionMap))
        if (mission->canClaim()) DailyMissionController::instance()->claimReward(mission->type());
    for (const auto& achievement : listOf(AchievementController::instance()->achievementMap))
        if (achievement->canClaim()) AchievementController::instance()->claimReward(achievement->key());
}

// One boost after the other.
void useItems() {
    if (Boosts::instance()->getMultiplierAtTimeStamp(SynchronizedTime::now()) == 1)
        if (const auto boosts = listOf(inventory().boostItemMap); !boosts.empty())
            inventory().useBoost(boosts[0]->multiplier(), boosts[0]->duration());
    for (const auto& cash : listOf(inventory().instantCashItemMap)) inventory().useInstantCash(cash->duration);
}

void openChests() {
    auto& accessories = *AccessoriesController::instance();
    auto& chests = *ChestController::instance();
    if (!chests.hasChest()) return;
    for (const ChestTier tier : EnumExtension::getValuesAs<ChestTier>())
        while (chests.hasChestTier(tier))
            for (const auto& found : chests.openChest(tier))
                accessories.addAccessoriesCount(found.info->itemId, found.count);
    for (const auto type : EnumExtension::getValuesAs<AccessoriesType>())
        accessories.setActiveAccessories(type, accessories.accessoriesGroup->at(type)->at(0)->id);
}

void buildTreehouse() {
    auto& house = *TreehouseController::instance();
    for (const auto& room : listOf(house.treehouseMap))
        if (costsLittle(room->upgradeCost(), room->info()->buildCurrency)) house.startUpgrade(room->type);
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

void winBountyFights() {
    auto& bounties = *BountyMissionController::instance();
    if (!bounties.unlock.unlocked()) return;
    bounties.calculateCountDownReward();
    while (!bounties.useTicket().hasException()) bounties.completeBountyMission(Difficulty::expert, true);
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

// Levels that earn nothing are bought once they cost next to nothing.
void raise(const Ref<UpgradeTarget>& target, int level) {
    const auto way = target->next(level - target->level());
    if (costsLittle(way.price, target->currency)) target->levelUp(way.levels);
}

// What a mission wants beyond all that.
void help(const MainMissionInfo& mission) {
    switch (mission.type) {
        case MainMissionType::LevelUpBank:
            return raise(UpgradeTarget::bank(mission.parameter()), mission.value);
        case MainMissionType::LevelUpElevator:
            return raise(UpgradeTarget::elevator(mission.parameter()), mission.value);
        case MainMissionType::ActivateSkill:
            for (const auto& character : listOf(inventory().characterMap))
                if (character->skillState == SkillState::ready) inventory().invokeCharacterSkill(character->itemID);
            return;
        case MainMissionType::Gacha:
            return hire(mission.parameter());
        case MainMissionType::LevelUpTalent:
            return learnTalent();
        case MainMissionType::SoulTransform:
            return transformDragon();
        default:
            return;
    }
}

}  // namespace

bool costsLittle(const BigInt& price, CurrencyType currency) {
    return price * 20 < UserProfileController::instance()->currencyMap->at(currency);
}

void Pastimes::enjoy(TimeSpan now) {
    takePresents();
    useItems();
    openChests();
    buildTreehouse();
    goOnExpedition();
    winBountyFights();
    followMissions(now);
    gems_[now.days() + 1] += gems() - savedGems_;
    drawForGems(now.days() + 1);
    if (now > TimeSpan::fromMinutes(5)) visitShop();
    savedGems_ = gems();
}

void Pastimes::followMissions(TimeSpan now) {
    auto& missions = *MainMissionController::instance();
    const auto isCleared = [&] {
        const auto& mission = missions.currentMission->getValue();
        return mission && mission->cleared();
    };
    if (const auto& mission = missions.currentMission->getValue(); mission && !mission->cleared())
        help(*mission->info());
    while (isCleared() && !missions.claimReward().hasException()) done_.push_back(now);
}

void Pastimes::letMoneyRain() {
    if (!SynchronizedTime::isNewDay(lastRain_)) return;
    const auto film = MiscDataController::instance()->watchTvBurst();
    engine::Engine::runUntil([&film] { return film->isCompleted(); });
}

void Pastimes::drawForGems(int day) {
    if (lastDraw_ == day || gems() < GachaController::instance()->gachaMap->at("dragon")->costAmount()) return;
    GachaController::instance()->gachaTower("dragon", false);
    lastDraw_ = day;
}

void Pastimes::visitShop() {
    if (!ShopController::instance()->getProductPurchasedCount("Picnic_Basket")) buy("Picnic_Basket");  // is free
    auto& offers = *PackageController::instance();
    if (offers.needToDisplayPopup()) offers.startCountdown();
    if (gems() < treatPrice) return;
    const auto& offer = offers.package->getValue();
    treats_ += (offer->isRunning() && buy(offer->info()->productId)) || buy("Chest_Legendary");
}

TimeSpan Pastimes::when(int missionId) const {
    const auto index = static_cast<std::size_t>(missionId - 1);
    return index < done_.size() ? done_[index] : TimeSpan::maximum();
}

int Pastimes::longest() const {
    int longest = 1;
    const auto length = [this](int id) { return id > 1 ? when(id) - when(id - 1) : when(id); };
    for (int id = 2; id <= static_cast<int>(done_.size()); ++id)
        if (length(id) > length(longest)) longest = id;
    return longest;
}

double Pastimes::gemsADay(int firstDay, int lastDay) const {
    double sum = 0;
    for (auto day = gems_.lower_bound(firstDay); day != gems_.end() && day->first <= lastDay; ++day) sum += day->second;
    return sum / (lastDay - firstDay + 1);
}

}  // namespace Kelmar::inline Hoardkeep
