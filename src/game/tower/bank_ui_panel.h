#pragma once

#include "game/tower/workplace_ui_panel.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {

// What makes the tower earn more right now. Only the first one says how much.
class BoostBuffIcon final : public ButtonElement {
public:
    BoostBuffIcon(int multiplier, int index);
    void updateMultiplierText(int index);

private:
    const int multiplier_;
};

// The bank, its manager and the boosts. With its level the house grows.
class BankUIPanel final : public WorkplaceUIPanel {
public:
    BankUIPanel();
    static const Ref<BankUIPanel>& instance() { return singleton<BankUIPanel>(); }
    void initialize(const std::string& mapID);
    void clear() override;
    void moneyArrived() { sprites_.setAnimatorState("swell"); }

    // The look of the bank and of its carriers' bags, from 1 to 5.
    static int lookOf(int level);

private:
    int highestLevel() const override { return AdjustedBankLevelInfo::count(); }
    BigInt nextLevelCost() const override { return UserProfileController::instance()->getBankLevelUpCost(mapID(), 1); }
    void onLevelUp(int level) override;
    void showLook();
    void onClickManager() override;
    void onClickUpgrade() override;
    void updateActiveBoostTimer();

    Part<AnimatorElement> sprites_{*this, "sprites"};
    Part<StateControl<int>> bankSpriteState_{sprites_, "", 1};
    Part<UIElement> bankBoostActiveFx_{sprites_, "fx_boost"};
    Part<AccessoryElement> accessory_{managerButton, "accessory", AccessoriesType::Bank};  // beside the manager
    Part<UISequence<BoostBuffIcon>> boostBuffIconList_{*this, "boostList"};
    Part<LocalizedCountdown> activeLeastTimeBoostTimer_{*this, "boostCountDownText"};
    int look_ = 0;  // none until a world is shown
    Ref<Registration> onActiveBoostReg_, onBoostIconReg_;
};

}  // namespace Kelmar::inline Hoardkeep
