#pragma once

namespace Kelmar::inline Hoardkeep {

// Looks through all content with the game's own eyes. Returns the exit code: 1 when anything is wrong with it.
int checkContent();

}  // namespace Kelmar::inline Hoardkeep
