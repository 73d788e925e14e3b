#pragma once

#include "futures/future.h"
#include "host/state/game_state_machine.h"

namespace Kelmar::inline Hoardkeep {

// For whoever has to know how the game comes back: true when it is the one that was saved last.
struct ResetUserStateParam final : TorqStage::StateParamOf<ResetUserStateParam> {
    TorqEngine::Promise<bool> loaded;
};

}  // namespace Kelmar::inline Hoardkeep
