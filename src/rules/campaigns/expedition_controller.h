#pragma once

#include "core/process_wide.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The expeditions on offer. There are none yet.
class ExpeditionController final : public Object {
public:
    static const Ref<ExpeditionController>& instance() { return singleton<ExpeditionController>(); }

    void refreshExpedition() {}
};

}  // namespace Kelmar::inline Hoardkeep
