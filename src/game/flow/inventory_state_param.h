#pragma once

#include "host/state/game_state_machine.h"
#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

// Whose place the player wants to fill when the inventory opens.
struct InventoryStateParam final : TorqStage::StateParamOf<InventoryStateParam> {
    explicit InventoryStateParam(CharacterType type, int floor = 0) : type(type), floor(floor) {}
    CharacterType type;
    int floor;  // of a dragon, from 1
};

}  // namespace Kelmar::inline Hoardkeep
