#pragma once

#include <boost/describe.hpp>

#include "host/state/game_state_machine.h"

namespace Kelmar::inline Hoardkeep {

// The pages of the screen for boosts, instant cash and souls.
enum class BoostSoulState { Boosts, InstantCash, Souls, Overview };
BOOST_DESCRIBE_ENUM(BoostSoulState, Boosts, InstantCash, Souls, Overview)

// The page that opens. Without it the one that was open last does.
struct BoostSoulInventoryStateParam final : TorqStage::StateParamOf<BoostSoulInventoryStateParam> {
    explicit BoostSoulInventoryStateParam(BoostSoulState state) : state(state) {}
    BoostSoulState state;
};

}  // namespace Kelmar::inline Hoardkeep
