#pragma once

namespace Kelmar::inline Hoardkeep {

// Plays the started game up to the last state of the boot, says how long each of them took, and ends the run. The exit
// code is not 0 when the boot fails or hangs.
int reportBoot();

// Scripts may wait for a state of the game: "state Battle".
void addScriptVerbs();

}  // namespace Kelmar::inline Hoardkeep
