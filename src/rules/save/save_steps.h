#pragma once

#include "rules/save/profile_data.h"

namespace Kelmar::inline Hoardkeep {

// What happens when the game is saved, loaded and reset, step by step. Whoever owns a part of the player's progress has
// a line in these lists; their order matters, since later steps rely on earlier ones.
struct SaveSteps {
    static void saving(ProfileData& data);
    static void loading(const ProfileData& data);
    static void afterLoading();
    static void resetting();
};

}  // namespace Kelmar::inline Hoardkeep
