#pragma once

#include "host/state/game_state_machine.h"
#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

// Whose level the player wants to raise. The bank and the elevator go by their managers.
struct UpgradeStateParam final : TorqStage::StateParamOf<UpgradeStateParam> {
    explicit UpgradeStateParam(CharacterType type, int floor = 0) : type(type), floor(floor) {}
    CharacterType type;
    int floor;  // of a dragon, from 1
};

}  // namespace Kelmar::inline Hoardkeep
