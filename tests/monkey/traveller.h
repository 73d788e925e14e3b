#pragma once

namespace Kelmar::inline Hoardkeep {

// The script verb "travel 600": for so many seconds somebody leaves this device at any moment, comes back, and often
// has played on elsewhere meanwhile, while the network comes and goes. Fails when the cloud's save is replaced by an
// older one.
void addTravelVerb();

}  // namespace Kelmar::inline Hoardkeep
