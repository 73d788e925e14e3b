#pragma once

namespace Kelmar::inline Hoardkeep {

// Plays the started game up to the last state of the boot, says how long each of them took, and ends the run. The exit
// code is not 0 when the boot fails or hangs.
int reportBoot();

// What scripts can say of the game's states and panels: "state Battle", "go UI_Shop", "open shop_panel".
void addScriptVerbs();

}  // namespace Kelmar::inline Hoardkeep
