#pragma once

#include "engine/animator.h"
#include "engine/camera.h"
#include "game/shell/template_pools.h"
#include "game/tower/bank_controller.h"
#include "game/tower/delivery_controller.h"
#include "game/tower/elevator_controller.h"
#include "game/tower/floor_controller.h"
#include "game/tower/map_controller.h"
#include "game/tower/warehouse_controller.h"
#include "rules/tower/bank_info.h"
#include "rules/tower/elevator_info.h"

namespace Kelmar::inline Hoardkeep {

// The root of the tower's scene. It owns the parts that every world has once, builds a floor for each row of the world
// on show, and takes everything down again when the player leaves for another one.
class HoardkeepController final : public engine::Component {
public:
    static const engine::Link<HoardkeepController>& instance();

    // A world is built by `initialize` and `startWorld`, in this order, and ends with `clear`.
    void initialize(const std::string& mapID);
    void startWorld();
    void clear();

    // Floors are counted from 1, the top one.
    int getTotalFloorNum() const { return static_cast<int>(floors_.size()); }
    FloorController& floor(int floor) const { return *floors_.at(static_cast<std::size_t>(floor - 1)); }
    Vector3 getFloorTransformPos(int floor) const { return this->floor(floor).object().position(); }
    Vector3 getElevatorStopPos(int floor) const { return this->floor(floor).stopPoint(); }
    float floorHeight() const { return floorHeight_; }
    float eggSpacing() const { return eggSpacing_; }

    MapController& mapController() const { return *mapController_; }
    BankController& bankController() const { return *bankController_; }
    ElevatorController& elevatorController() const { return *elevatorController_; }
    WarehouseController& warehouseController() const { return *warehouseController_; }
    DeliveryController& deliveryController() const { return *deliveryController_; }

    // What a manager's skill multiplies: by `value` while it runs, by 1 when it ends.
    void modifyElevatorManagerSkill(ElevatorManagerSkillType type, float value);
    void modifyBankManagerSkill(BankManagerSkillType type, float value);

    void setMainCamera(bool active) { mainCam_->object().setActive(active); }
    // The drill rests below the lowest open floor. It digs its way to a new one.
    void updateDrillerLocation(int floor);
    void digTo(int floor) {
        updateDrillerLocation(floor);
        drill_->play("dig");
    }
    // Shows an effect somewhere in the tower, or none where the player doesn't look: most floors fight unseen. The end
    // of the world takes it along.
    template <class T>
    static engine::Link<T> show(const std::string& effect, Vector3 place) {
        const engine::Link<T> taken = isInSight(place) ? takeEffect<T>(effect) : nullptr;
        if (taken) put(taken->object(), place);
        return taken;
    }
    // Heard only there, too.
    static void playSound(const std::string& event, Vector3 place);

private:
    static bool isInSight(Vector3 place);
    static void put(engine::SceneObject& effect, Vector3 place);

    void onCreated() override;
    void createNewFloor(int floor, int eggSkinIndex);

    engine::Link<MapController> mapController_;
    engine::Link<BankController> bankController_;
    engine::Link<ElevatorController> elevatorController_;
    engine::Link<WarehouseController> warehouseController_;
    engine::Link<DeliveryController> deliveryController_;
    engine::Link<engine::Camera> mainCam_;
    engine::Link<engine::SceneObject> floorSpawnStartPoint_, elevatorBase_, btmFloorTransform_, effects_;
    engine::Link<engine::Animator> drill_;
    float floorHeight_ = 5, eggSpacing_ = 0.5f;
    float drillPosYOffset_ = 0, bottomFloorYOffset_ = 0;

    std::string mapID_;
    std::vector<engine::Link<FloorController>> floors_;
    Ref<Registration> onNewFloorUnlockedReg_, onNewDragonReg_;

    BOOST_DESCRIBE_CLASS(HoardkeepController, (engine::Component), (), (),
                         (mapController_, bankController_, elevatorController_, warehouseController_,
                          deliveryController_, mainCam_, floorSpawnStartPoint_, elevatorBase_, drill_,
                          btmFloorTransform_, effects_, floorHeight_, eggSpacing_, drillPosYOffset_,
                          bottomFloorYOffset_))
};

}  // namespace Kelmar::inline Hoardkeep
