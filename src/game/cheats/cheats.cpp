/*
 * Registers both cheat panels; the `cheats` setting decides which one draws.
 */
#include "game/cheats/debug_button_controller.h"
#include "game/features.h"

namespace Kelmar::inline Hoardkeep {

void addCheats(Features& game) { game.components<DebugButtonController, DevsDebugButtonController>(); }

}  // namespace Kelmar::inline Hoardkeep
