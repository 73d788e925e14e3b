#pragma once

namespace Kelmar::inline Hoardkeep {

// Plays each difficulty of the bounty fights so many times, with teams of one dragon up to as many as may go, all of
// them equal. Prints how many fights each team wins and what it has left of the time. False when somebody wins a
// difficulty alone every time, or a whole team loses one.
bool playBountyFights(int rounds);

}  // namespace Kelmar::inline Hoardkeep
