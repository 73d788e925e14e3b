#pragma once

namespace Kelmar::inline Hoardkeep {

// Verbs for scripts. "taps 20" lets a hand without a plan play for 20 seconds: it taps, holds and drags whatever can be
// touched, first what it has touched least, and notes it in the log. "home" does the same until it is back in the tower
// with no popup open, and fails when no way leads there. "kill" ends the program as the system would, and
// "memory" logs how much it uses.
void addHandVerbs();

}  // namespace Kelmar::inline Hoardkeep
