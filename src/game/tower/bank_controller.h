#pragma once

#include "engine/components.h"
#include "events/registration.h"
#include "rules/items/inventory_item.h"
#include "rules/tower/bank_info.h"

namespace Kelmar::inline Hoardkeep {

// The bank, where the tower's money becomes the player's. Its manager's skill changes what carriers can do, or what the
// bank's levels cost, for exactly as long as it runs.
class BankController final : public engine::Component {
public:
    void initialize(const std::string& mapID);
    void start() {}
    void clear();
    void updateUpgradeCostMultipler(float value);

private:
    void onCreated() override;
    void updateBankManager(Guid id);
    void clearBankManager();
    void updateSkillState(const BankManagerItem& manager);

    std::string mapID_;
    Guid managerID_;
    Ref<const BankManagerInfo> info_;  // of the manager who sits there
    Ref<Registration> onBankRecordUpdatedReg_, onCharacterUpdatedReg_;

    BOOST_DESCRIBE_CLASS(BankController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
