#pragma once

#include "core/service.h"
#include "futures/future.h"

namespace Kelmar::inline Hoardkeep {

// Keeps the player's progress safe while the game runs.
class IAutoSave : public TorqEngine::Object {
public:
    virtual void pause(bool /*isPaused*/) {}
    virtual void saveLocal() {}
    // Everything and everywhere; `force` also when it isn't time yet.
    virtual TorqEngine::Ref<TorqEngine::Future<bool>> save(bool /*force*/) {
        return TorqEngine::Future<>::success(true);
    }
    virtual void terminate() {}  // returns when the last save has been written
};

}  // namespace Kelmar::inline Hoardkeep
