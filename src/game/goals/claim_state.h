#pragma once

#include <boost/describe.hpp>

namespace Kelmar::inline Hoardkeep {

// What the player can do about a reward: take it now, not yet, or not any more.
enum class ClaimState { Current, Normal, Claimed };
BOOST_DESCRIBE_ENUM(ClaimState, Current, Normal, Claimed)

}  // namespace Kelmar::inline Hoardkeep
