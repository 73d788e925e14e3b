#pragma once

namespace Kelmar::inline Hoardkeep {

// Names the game's components, so that templates can use them.
void registerGameClasses();

}  // namespace Kelmar::inline Hoardkeep
