#pragma once

#include "rules/campaigns/bounty_mission_controller.h"

namespace Kelmar::inline Hoardkeep {

// Plays each difficulty of the bounty fights so many times, with teams of one dragon up to as many as may go, all of
// them equal. Prints how many fights each team wins and how long it takes. False when a team that should do
// loses one, or one that is far too small wins.
bool playBountyFights(int rounds);

struct BountyFights {
    int won = 0;
    double seconds = 0;  // that a won one takes
};
// With the player's best dragons, as "Choose for me" takes them.
BountyFights playBountyFights(int rounds, Difficulty difficulty);

}  // namespace Kelmar::inline Hoardkeep
