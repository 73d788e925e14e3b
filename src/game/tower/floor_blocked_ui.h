#pragma once

#include "game/shell/decorations.h"
#include "game/tower/floor_controller.h"
#include "ui/state_control.h"
#include "ui/world_binders.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

enum class FloorBlockedState { blocked, canRemove, removing, removed };
BOOST_DESCRIBE_ENUM(FloorBlockedState, blocked, canRemove, removing, removed)

// The view of a floor full of rocks. Once the floor above is open they can be cleared, which costs money and hours; an
// advertisement or hard currency cuts that short.
class FloorBlockedUI : public SpriteElement {
public:
    explicit FloorBlockedUI(FloorController& floor);
    void initialize();
    void updateFloorState(const FloorRecord& record);
    void unregister() { currencyReg_ = {}; }

private:
    void watchBalances(bool canRemove);
    void speedUp();

    FloorController& floor_;
    Part<SpriteElement> unlockedBg_{*this, "unlockedBg"};
    Part<StateControl<FloorBlockedState>> state_{*this, ""};
    Part<ActiveButton> removeButton_{*this, "removeButton"};
    Part<StateControl<CurrencyType>> softCurrencyType_{removeButton_, "softCurrencyType"};
    Part<WorldSpaceFillableSpriteElement> unblockTimerBar_{*this, "unblockTimerBar"};
    Part<LocalizedCountdown> unblockFloorTimer_{*this, "unblockTime"};
    Part<ButtonElement> watchAdButton_{*this, "watchAdButton"};
    Part<ButtonElement> speedUpButton_{*this, "speedUpButton"};
    Part<ButtonElement> unlockFloorButton_{*this, "unlockFloorButton"};
    Ref<Registration> currencyReg_;
};

}  // namespace Kelmar::inline Hoardkeep
