#include "game/boot/boot_states.h"
#include "game/boot/dev_main.h"
#include "game/boot/initialization_state.h"
#include "game/features.h"

namespace Kelmar::inline Hoardkeep {

void addBoot(Features& game) {
    game.components<DevMain>();
    game.states<DevBootstrappingState, DevInfoLoadState, DevVersionCheckState, DevUILoadState, DevFmodBankLoadState,
                InitializationState>();
}

}  // namespace Kelmar::inline Hoardkeep
