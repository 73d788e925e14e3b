#pragma once

#include "core/service.h"
#include "futures/future.h"

namespace Kelmar::inline Hoardkeep {

struct IReward;

// The popup that shows the player what came in. Rewards wait in its queue until somebody lets it show them.
class IReceipts : public TorqEngine::Object {
public:
    virtual void enqueue(const TorqEngine::Ref<const IReward>& /*reward*/) {}
    // True once the player has seen everything, false at once when there is nothing to show.
    virtual TorqEngine::Ref<TorqEngine::Future<bool>> showQueue() { return TorqEngine::Future<>::success(false); }
};

}  // namespace Kelmar::inline Hoardkeep
