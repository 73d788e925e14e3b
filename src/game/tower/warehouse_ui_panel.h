#pragma once

#include "game/tower/workplace_ui_panel.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {

// The warehouse with the money that waits there, and what belongs to the elevator: its level and its manager. Coins hop
// out of the chest for as long as a carrier loads.
class WarehouseUIPanel final : public WorkplaceUIPanel {
public:
    WarehouseUIPanel() : WorkplaceUIPanel(CharacterType::ElevatorManager, "elevator") {}
    static const Ref<WarehouseUIPanel>& instance() { return singleton<WarehouseUIPanel>(); }
    void initialize(const std::string& mapID);
    void clear() override;

    void startOffloading() { setOffloadingCount(currentOffloadingCount_ + 1); }
    void endOffloading() { setOffloadingCount(currentOffloadingCount_ - 1); }

private:
    int highestLevel() const override { return AdjustedElevatorLevelInfo::count(); }
    BigInt nextLevelCost() const override {
        return UserProfileController::instance()->getElevatorLevelUpCost(mapID(), 1);
    }
    void onClickManager() override;
    void onClickUpgrade() override;

    void showMoney(const BigInt& money);
    void setOffloadingCount(int count);

    Part<SpriteElement> elevatorBaseSprite_{*this, "elevator_controller_fg"};
    Part<UISpineModelElement> chest_{*this, "chest"};
    Part<HoppingCoinsElement> teleportAnim_{*this, "ani_teleporter"};
    int currentOffloadingCount_ = 0;  // how many carriers load
    Ref<Registration> moneyReg_;
};

}  // namespace Kelmar::inline Hoardkeep
