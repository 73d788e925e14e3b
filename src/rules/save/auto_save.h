#pragma once

#include "core/service.h"

namespace Kelmar::inline Hoardkeep {

// Keeps the player's progress safe while the game runs.
class IAutoSave : public TorqEngine::Object {
public:
    virtual void pause(bool /*isPaused*/) {}
    virtual void saveLocal() {}
    virtual void terminate() {}  // returns when the last save has been written
};

}  // namespace Kelmar::inline Hoardkeep
