#pragma once

#include "game/tower/bank_manager_controller.h"

namespace Kelmar::inline Hoardkeep {

// The bank, where the tower's money becomes the player's. Its manager's skill changes what carriers can do, or what the
// bank's levels cost.
class BankController final : public engine::Component {
public:
    void initialize(const std::string& mapID);
    void start() {}
    void clear();
    void updateUpgradeCostMultipler(float value);

private:
    void onCreated() override;
    void setupBankManager(Guid id);
    void clearBankManager();

    engine::Link<engine::SceneObject> bankManagerSpawnPoint_;
    engine::Link<BankManagerController> bankManagerCtrl_;  // none without a manager
    std::string mapID_;
    Ref<Registration> onBankRecordUpdatedReg_;

    BOOST_DESCRIBE_CLASS(BankController, (engine::Component), (), (), (bankManagerSpawnPoint_))
};

}  // namespace Kelmar::inline Hoardkeep
