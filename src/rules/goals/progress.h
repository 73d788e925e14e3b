#pragma once

#include "core/callback.h"
#include "events/registration.h"

// What the goals of a day and the way to the top have in common.
namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// While a game is loaded or reset, everything changes and nothing of it was done by the player.
bool playerActs();

int highestDragonLevel();  // 0 without a dragon

// Calls each time the player has used a boost, be it a new one or more of the same.
[[nodiscard]] Ref<Registration> onBoostUsed(Procedure<> act);

}  // namespace Kelmar::inline Hoardkeep
