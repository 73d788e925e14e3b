#include "game/tower/floor_controller.h"

#include "game/shell/currency_gain.h"
#include "game/tower/dragon_controller.h"
#include "game/tower/floor_ui_panel.h"
#include "game/tower/hoardkeep_controller.h"
#include "observable/monitors.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/world_info.h"
#include "ui/scope.h"

namespace Kelmar::inline Hoardkeep {

const FloorStateID FloorStateID::Idle{0}, FloorStateID::Unlock{1}, FloorStateID::Unblock{2}, FloorStateID::SpawnEgg{3},
    FloorStateID::Battle{4};

std::string FloorController::earthSprite() const {
    return "map_" + mapID_ + "_floor_bg_" + std::to_string(std::clamp(floor_ / 5, 1, 5));
}

void FloorController::onCreated() {
    PoolableComponentStateController::onCreated();
    floorUIPanel_ = make<FloorUIPanel>(*this);
    object().get<TorqStage::UI::TorqScope>()->setProperty(floorUIPanel_->map());
    if (!dragonSpawnPoint_) engine::Log::error("DragonSpawnPoint Not Set", &object());
    if (!eggMoveDest_) engine::Log::error("EggMoveDest Not Set", &object());
    if (!elevatorStopPoint_) engine::Log::error("ElevatorStopPoint Not Set", &object());
}

Ref<const FloorRecord> FloorController::record() const {
    return UserProfileController::instance()->getFloorRecord(mapID_, floor_);
}

void FloorController::initialize(const std::string& mapID, int floor, int eggSkinIndex) {
    mapID_ = mapID;
    floor_ = floor;
    eggSkinIndex_ = eggSkinIndex;
    modifierSeq_ = TowerModifiers::instance()->dragon({mapID, floor});
    currencyType_ = currencyOf(mapID);
    canSpawn_ = true;
    chainSpawnCurrentIndex_ = 0;
    unlocked_ = record()->status == FloorStatus::Normal;

    registrations_ += Observable::monitorUpdateOnly(
        *UserProfileController::instance()->floorRecordMap, StringIntPair{mapID, floor},
        [this](const Ref<const FloorRecord>& now, const Ref<const FloorRecord>& old) { updateRecord(now, old); });
    registrations_ += AdjustedEggRowInfo::onRecalculateInfo().register_([this] { updateStats(); });
    registrations_ += AdjustedDragonLevelInfo::onRecalculateInfo().register_([this] { updateStats(); });
    registrations_ += Observable::monitor(*IdleCashController::instance()->totalMultiplierMap, currencyType_,
                                          [this] { updateReward(); });
    updateStats();
    spawnDragon(record()->characterID);
    floorUIPanel_->initialize();
    if (unlocked_) stateMachine()->tryGoToState(FloorStateID::SpawnEgg);
}

void FloorController::clear() {
    registrations_.unregister();
    floorUIPanel_->unregister();
    clearDragon();
    mapID_.clear();
    for (const auto& egg : std::exchange(eggs_, {})) egg->recycle();
    if (const auto egg = std::exchange(spawningEgg_, {})) egg->recycle();
    PoolableComponentStateController::clear();
}

// The floor's record

void FloorController::updateRecord(const Ref<const FloorRecord>& now, const Ref<const FloorRecord>& old) {
    if (now->characterID != old->characterID) {
        clearDragon();
        spawnDragon(now->characterID);
    }
    unlocked_ = now->status == FloorStatus::Normal;
    floorUIPanel_->updateRecord(*now, *old);
    if (now->status == FloorStatus::Blocked) return;
    auto& machine = *stateMachine();
    if (old->status == FloorStatus::Blocked)
        machine.tryGoToState(FloorStateID::Unblock);
    else if (now->status == FloorStatus::Locked)
        machine.tryGoToState(FloorStateID::SpawnEgg) || machine.tryGoToState(FloorStateID::Idle);
    else if (old->status == FloorStatus::Locked)
        machine.tryGoToState(FloorStateID::Unlock, earthSprite());
    else
        machine.goToOrExecute(FloorStateID::Battle, respawnTime_);
}

bool FloorController::isBeingDug() const { return stateMachine()->currentState()->state() == FloorStateID::Unlock; }
void FloorController::upperFloorOpened() { floorUIPanel_->updateUnlockable(); }
void FloorController::showPouring(const BigInt& poured) { floorUIPanel_->showPouring(poured); }

void FloorController::updateStats() {
    const auto info = AdjustedEggRowInfo::get(mapID_, floor_);
    const DragonModifier modifier = modifierSeq_->content();
    maxEgg_ = info->eggCount + modifier.maxEggCountInc;
    respawnTime_ = info->respawnTime * modifier.eggRespawnTimeMultiplier;
    updateReward();
}

void FloorController::updateReward() {
    BigIntFloat reward = AdjustedEggRowInfo::get(mapID_, floor_)->eggReward *
                         IdleCashController::instance()->totalMultiplierMap->at(currencyType_) *
                         modifierSeq_->content().eggDropMultiplier;
    const auto& dragons = InventoryController::instance()->dragonMap;
    if (const auto* dragon = dragons->tryGetValue(record()->characterID))
        reward = reward * (*dragon)->getRewardMultiplier();
    reward_ = static_cast<BigInt>(reward);
}

// The dragon

void FloorController::cheer() {
    if (dragon_) dragon_->cheer();
}

void FloorController::spawnDragon(Guid id) {
    updateReward();
    if (id == Guid()) return;
    const auto& dragons = InventoryController::instance()->dragonMap;
    const auto* item = dragons->tryGetValue(id);
    if (!item) return engine::Log::error("Floor " + std::to_string(floor_) + " has no dragon " + id.toString());
    const auto& pools = DragonControllerPool::instance();
    if (!pools->isAssetLoaded((*item)->id)) {
        loadDragon(*(*item)->dragonInfo(), 1)->onSuccess([self = engine::Link(this), id](bool) {
            if (self && !self->mapID_.empty() && self->record()->characterID == id && !self->dragon_)
                self->spawnDragon(id);
        });
        return;
    }
    dragon_ = pools->getControllerInstance((*item)->id);
    dragon_->object().setParent(dragonSpawnPoint_, false);
    dragon_->object().setLocalPosition({});
    dragon_->object().setActive(true);
    dragon_->initialize(*this, *item);
    dragonRegistrations_ += Observable::monitor(*dragons, id, [this] { updateReward(); });
    dragonRegistrations_ +=
        Observable::monitor(*GalleryController::instance()->talentValueDict->at((*item)->dragonInfo()->dragonIndex),
                            DragonTalentType::MoneyMultiplier, [this] { updateReward(); });
}

void FloorController::clearDragon() {
    dragonRegistrations_.unregister();
    const auto dragon = std::exchange(dragon_, {});
    if (!dragon) return;
    dragon->recycle();
    setModifier({});
}

void FloorController::setModifier(const DragonModifier& modifier) {
    if (modifier == modifierSeq_->content()) return;
    modifierSeq_->setContent(modifier);
    updateStats();
}

void FloorController::attackMultipleEgg(const BigIntFloat& damage, int eggCount) {
    for (const auto& egg : frontEggs(eggCount)) egg->dealDamage(damage);
}
void FloorController::instantKillMultipleEgg(int eggCount) {
    for (const auto& egg : frontEggs(eggCount)) egg->instantKill();
}
std::vector<engine::Link<EggController>> FloorController::frontEggs(int count) const {
    return {eggs_.begin(), eggs_.begin() + std::clamp(count, 0, this->eggCount())};
}

// The eggs

void FloorController::spawn() {
    spawningEgg_ = EggControllerPool::instance()->getControllerInstance("Egg_1");
    engine::SceneObject& egg = spawningEgg_->object();
    egg.setParent(eggMoveDest_, false);
    egg.setLocalPosition(
        {HoardkeepController::instance()->eggSpacing() * static_cast<float>(chainSpawnCurrentIndex_), 0, 0});
    egg.setActive(true);
    spawningEgg_->initialize(*this, AdjustedEggRowInfo::get(mapID_, floor_)->eggHealth, std::to_string(eggSkinIndex_));
    spawningEgg_->setEggSortingOrder(maxEgg_ - chainSpawnCurrentIndex_ - 1);
    ++chainSpawnCurrentIndex_;
    stateMachine()->tryGoToState(FloorStateID::Battle, respawnTime_);
}

void FloorController::onEggSpawned(EggController& egg) {
    spawningEgg_ = {};
    eggs_.emplace_back(&egg);
    if (eggs_.size() == 1) egg.enableHPBar(true);
    if (chainSpawnCurrentIndex_ >= maxEgg_) canSpawn_ = false;
}

void FloorController::eggDieOnEnter(EggController& egg) {
    if (const auto coin = HoardkeepController::show<DropCoinAnimController>("ani_drop_coin", egg.object().position()))
        coin->initialize(WorldInfoManager::instance()->get(mapID_)->getCurrencyImage(), chest_->position());
}

void FloorController::onEggFadeOut(EggController& egg) {
    std::erase(eggs_, engine::Link<EggController>(&egg));
    if (!eggs_.empty())
        eggs_.front()->enableHPBar(eggs_.front()->isAlive());
    else if (!spawningEgg_ && (!canSpawn_ || chainSpawnCurrentIndex_ >= maxEgg_)) {
        canSpawn_ = true;
        chainSpawnCurrentIndex_ = 0;
    }
    stateMachine()->tryGoToState(FloorStateID::SpawnEgg);
}

void FloorController::generateMoney() {
    auto& profile = *UserProfileController::instance();
    if (modifierSeq_->content().instantCash)
        profile.earnMoney(currencyType_, reward_);
    else
        profile.floorGenerateMoney(mapID_, floor_, reward_);
    HoardkeepController::playSound("event:/Game/Coin", chest_->position());
}

// The states

void FloorBattleState::_update(float) {
    if (stateTimerFrame() >= wait_) goTo(FloorStateID::SpawnEgg) || goTo(FloorStateID::Idle);
}

void FloorUnlockState::_onEnter(const FloorStateID*, const Value& param) {
    const Vector3 place = object().position();
    if (const auto anim = HoardkeepController::show<FloorUnlockAnimController>("unlockAnimation", place)) {
        anim->initialize(param.get<std::string>());
        HoardkeepController::playSound("event:/Game/FloorOpens", place);
        anim_ = anim;
    }
    CurrencyGainPool::playTicket(place);  // which came with the floor
    HoardkeepController::instance()->digTo(floorCtrl->floor());
}
void FloorUnlockState::_update(float) {
    if (stateTimerFrame() >= delay_) goTo(FloorStateID::Battle, 0.0f);
}
void FloorUnlockState::recycleAnim() {
    if (const auto anim = std::exchange(anim_, {})) anim->recycle();
}
void FloorUnlockState::clear() {
    FloorState::clear();
    recycleAnim();
}

void FloorUnblockState::_update(float) {
    if (stateTimerFrame() >= delay_) goTo(FloorStateID::Idle);
}

}  // namespace Kelmar::inline Hoardkeep
