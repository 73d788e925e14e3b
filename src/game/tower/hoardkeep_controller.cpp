#include "game/tower/hoardkeep_controller.h"

#include "core/random.h"
#include "game/shell/character_ui_spine.h"
#include "game/tower/dragon_controller.h"
#include "observable/monitors.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/egg_info.h"
#include "ui/widget_binder.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ProcessWide<engine::Link<HoardkeepController>> instance_;

}  // namespace

const engine::Link<HoardkeepController>& HoardkeepController::instance() { return *instance_; }

void HoardkeepController::onCreated() { *instance_ = this; }

void HoardkeepController::initialize(const std::string& mapID) {
    mapID_ = mapID;
    mapController_->initialize(mapID);
    deliveryController_->initialize(mapID);
    bankController_->initialize(mapID);
    warehouseController_->initialize(mapID);
    elevatorController_->initialize(mapID);
    IdleCashController::instance()->initialize();
    // A first floor brings the elevator; the drill hides until the new floor has fallen open.
    onNewFloorUnlockedReg_ = BulkChangeExtension::registerUpdateOnly(
        *UserProfileController::instance()->floorRecordByWorldMap->at(mapID),
        [this](int, const Ref<const FloorRecord>& floor, const Ref<const FloorRecord>& old) {
            if (floor->status != FloorStatus::Normal || old->status == FloorStatus::Normal) return;
            drill_->object().setActive(false);
            elevatorBase_->setActive(true);
            if (floor->row < getTotalFloorNum()) this->floor(floor->row + 1).upperFloorOpened();
        });
    // Whoever hatches now is drawn by the time that somebody looks.
    onNewDragonReg_ = InventoryController::instance()->dragonMap->onAdded().register_(
        [](const Guid&, const Ref<const DragonItem>& dragon) {
            loadDragon(*dragon->dragonInfo(), 0);
            CharacterUISpinePool::instance()->request(dragon->info()->uiModelName, [] {});
        });
}

void HoardkeepController::startWorld() {
    static Random random("egg skins");
    const int count = static_cast<int>(EggRowInfoManager::instance()->allValues().size());
    for (int floor = 1; floor <= count; ++floor) createNewFloor(floor, static_cast<int>(random.between(1, 4)));
    const Vector3 start = floorSpawnStartPoint_->position();
    btmFloorTransform_->setPosition(start -
                                    Vector3{0, floorHeight_ * static_cast<float>(count) - bottomFloorYOffset_, 0});
    const int unlocked = UserProfileController::instance()->unlockedFloorRecordByWorldMap->at(mapID_)->count();
    elevatorBase_->setActive(unlocked > 0);
    drill_->object().setActive(false);
    if (unlocked > 0) updateDrillerLocation(unlocked);
    warehouseController_->start();
    elevatorController_->start();
    bankController_->start();
    deliveryController_->start();
    setMainCamera(true);
}

void HoardkeepController::createNewFloor(int floor, int eggSkinIndex) {
    const auto made = FloorControllerPool::instance()->getControllerInstance("Floor");
    made->object().setParent(floorSpawnStartPoint_, false);
    made->object().setLocalPosition({0, -floorHeight_ * static_cast<float>(floor - 1), 0});
    made->object().setActive(true);
    floors_.push_back(made);
    made->initialize(mapID_, floor, eggSkinIndex);
}

void HoardkeepController::clear() {
    engine::Log::info("Clear Main Controller");
    setMainCamera(false);
    onNewFloorUnlockedReg_ = onNewDragonReg_ = {};
    warehouseController_->clear();
    elevatorController_->clear();
    bankController_->clear();
    deliveryController_->clear();
    IdleCashController::instance()->clear();
    for (const auto& effect : effects_->getAllInChildren<PoolableComponent>(true)) effect->recycle();
    for (const auto& floor : std::exchange(floors_, {})) floor->recycle();
}

void HoardkeepController::updateDrillerLocation(int floor) {
    Vector3 place = drill_->object().position();
    place.y = getFloorTransformPos(floor).y - drillPosYOffset_;
    drill_->object().setPosition(place);
    drill_->object().setActive(true);
}

bool HoardkeepController::isInSight(Vector3 place) {
    return std::ranges::any_of(engine::Camera::all(), [place](const auto& camera) {
        return std::abs(place.y - camera->object().position().y) < camera->size();
    });
}

void HoardkeepController::put(engine::SceneObject& effect, Vector3 place) {
    if (const auto& tower = instance()) effect.setParent(tower->effects_, false);
    effect.setPosition(place);
    effect.setActive(true);
}

void HoardkeepController::playSound(const std::string& event, Vector3 place) {
    if (isInSight(place)) TorqStage::UI::WidgetAudioManager::playOneShot(event);
}

void HoardkeepController::modifyElevatorManagerSkill(ElevatorManagerSkillType type, float value) {
    switch (type) {
        using enum ElevatorManagerSkillType;
        case walkingSpeed:
            return elevatorController_->updateMovementSpeedMultipler(value);
        case reduceUpgradeCost:
            return warehouseController_->updateUpgradeCostMultipler(value);
        case loadingSpeed:
            return elevatorController_->updateLoadingSpeedMultipler(value);
        case loadExpansion:
            return elevatorController_->updateMaxLoadMultipler(value);
    }
    throw ArgumentError("type: " + std::to_string(static_cast<int>(type)));
}

void HoardkeepController::modifyBankManagerSkill(BankManagerSkillType type, float value) {
    switch (type) {
        using enum BankManagerSkillType;
        case walkingSpeed:
            return deliveryController_->updateTransporterMovingSpeedMultipler(value);
        case reduceUpgradeCost:
            return bankController_->updateUpgradeCostMultipler(value);
        case loadingSpeed:
            return deliveryController_->updateTransporterLoadingSpeedMultipler(value);
        case loadExpansion:
            return deliveryController_->updateTransporterMaxLoadMultipler(value);
    }
    throw ArgumentError("type: " + std::to_string(static_cast<int>(type)));
}

}  // namespace Kelmar::inline Hoardkeep
