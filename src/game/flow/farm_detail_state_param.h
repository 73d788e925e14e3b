#pragma once

#include <string>

#include "host/state/game_state_machine.h"

namespace Kelmar::inline Hoardkeep {

// The floor whose eggs the player asks about, and how they look.
struct FarmDetailStateParam final : TorqStage::StateParamOf<FarmDetailStateParam> {
    FarmDetailStateParam(int floor, std::string eggSkin) : floor(floor), eggSkin(std::move(eggSkin)) {}
    int floor;  // from 1
    std::string eggSkin;
};

}  // namespace Kelmar::inline Hoardkeep
