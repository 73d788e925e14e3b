#pragma once

#include "core/process_wide.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The bounty fights on offer. There are none yet.
class BountyMissionController final : public Object {
public:
    static const Ref<BountyMissionController>& instance() { return singleton<BountyMissionController>(); }

    void rollBountyMissionList() {}
};

}  // namespace Kelmar::inline Hoardkeep
