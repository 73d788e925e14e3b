#pragma once

#include "game/tower/transporter_controller.h"
#include "rules/tower/bank_info.h"

namespace Kelmar::inline Hoardkeep {

// What the running skill of a bank manager changes about the carriers.
struct DeliveryModifier {
    float transporterMovingSpeedMultipler = 1;
    float transporterLoadingSpeedMultipler = 1;
    float transporterMaxLoadMultipler = 1;
};

// Keeps as many carriers on the way between the warehouse and the bank as the bank's level pays for, and knows how fast
// and strong they are. When their world is left, what they carry returns to its warehouse.
class DeliveryController final : public engine::Component {
public:
    void initialize(const std::string& mapID);
    void start() {}
    void clear();
    void updateTransporterMovingSpeedMultipler(float value) {
        modify(&DeliveryModifier::transporterMovingSpeedMultipler, value);
    }
    void updateTransporterLoadingSpeedMultipler(float value) {
        modify(&DeliveryModifier::transporterLoadingSpeedMultipler, value);
    }
    void updateTransporterMaxLoadMultipler(float value) {
        modify(&DeliveryModifier::transporterMaxLoadMultipler, value);
    }

    // For the carriers. A trip that has begun keeps its amount and its pace of loading.
    const std::string& mapID() const { return mapID_; }
    Vector3 bankPos() const { return transporterSpawnPoint_->position(); }
    Vector3 warehousePos() const { return transporterMoveDest_->position(); }
    float movingSpeed() const { return movingSpeed_; }  // units a second
    const BigInt& maxLoad() const { return maxLoad_; }
    float secondsFor(const BigInt& money) const { return static_cast<float>(money / loadingSpeed_); }
    int bagLook() const { return bagLook_; }

private:
    void modify(float DeliveryModifier::*factor, float value);
    void updateStats();
    void setTransporterCount(int count);
    void recycleTransporters();

    engine::Link<engine::SceneObject> transporterSpawnPoint_, transporterMoveDest_;  // at the bank, at the warehouse

    std::string mapID_;  // empty while no world is shown
    DeliveryModifier modifier_;
    float movingSpeed_ = 0;
    BigInt maxLoad_;
    BigIntFloat loadingSpeed_;  // money a second
    int bagLook_ = 1;
    std::vector<engine::Link<TransporterController>> transporters_;
    RegistrationGroup registrations_;

    BOOST_DESCRIBE_CLASS(DeliveryController, (engine::Component), (), (),
                         (transporterSpawnPoint_, transporterMoveDest_))
};

}  // namespace Kelmar::inline Hoardkeep
