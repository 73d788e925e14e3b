#pragma once

#include "core/service.h"

namespace Kelmar::inline Hoardkeep {

struct IReward;

// The popup that shows the player what came in. Rewards wait in its queue until somebody lets it show them.
class IReceipts : public TorqEngine::Object {
public:
    virtual void enqueue(const TorqEngine::Ref<const IReward>& /*reward*/) {}
    virtual void showQueue() {}
};

}  // namespace Kelmar::inline Hoardkeep
