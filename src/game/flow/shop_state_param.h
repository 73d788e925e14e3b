#pragma once

#include "host/state/game_state_machine.h"

namespace Kelmar::inline Hoardkeep {

// Where the shop's list opens: 1 is its top, 0 its end.
struct ShopStateParam final : TorqStage::StateParamOf<ShopStateParam> {
    explicit ShopStateParam(float yPos) : yPos(yPos) {}
    float yPos;
};

}  // namespace Kelmar::inline Hoardkeep
