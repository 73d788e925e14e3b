#pragma once

#include "core/date_time.h"
#include "core/service.h"

namespace Kelmar::inline Hoardkeep {

// What the rest of the game asks of the tower.
class ITowerService : public TorqEngine::Object {
public:
    virtual void startAccumulateIdleCash() {}                       // the player may be away from now on
    virtual void checkNewSession(TorqEngine::TimeSpan /*away*/) {}  // and is back
    virtual void setMainCamera(bool /*enabled*/) {}
};

}  // namespace Kelmar::inline Hoardkeep
