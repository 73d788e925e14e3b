#pragma once

namespace Kelmar::inline Hoardkeep {

// Looks through all content with the game's own eyes. Returns the exit code: 1 when anything is wrong with it.
int checkContent();

// The part of it that brings every panel together with its model, and names in the log what they don't agree on.
void checkPanels();

}  // namespace Kelmar::inline Hoardkeep
