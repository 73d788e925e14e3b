#pragma once

#include "core/process_wide.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The friends whom the player has brought into the game. There are none yet.
class CommunityController final : public Object {
public:
    static const Ref<CommunityController>& instance() { return singleton<CommunityController>(); }

    float getReferralMultiplier() const { return 1; }  // on the money in eggs
};

}  // namespace Kelmar::inline Hoardkeep
