#pragma once

#include "core/date_time.h"
#include "core/process_wide.h"
#include "events/smart_event.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class ServiceMode { Development, Production };
BOOST_DESCRIBE_ENUM(ServiceMode, Development, Production)

// What everybody may know of the running program: for whom it was built, what it is allowed to use, and its pulse.
class GameRun final : public Object {
public:
    static const Ref<GameRun>& instance() { return singleton<GameRun>(); }
    bool debug() const { return serviceMode != ServiceMode::Production; }
    // Somebody plays, so the tower on screen earns by itself, behind the welcome, too. Otherwise its world earns like
    // all others, and its player has yet to be told.
    bool playing() const;

    ServiceMode serviceMode = ServiceMode::Development;
    bool showTutorial = true, loadBundle = true, allowPlayFab = true;
    float idleTimer = 0;               // seconds until power saving while nobody plays
    std::optional<TimeSpan> leftAt;    // by `WallClock::passed`, until the player is back and the clock is right
    SmartEvent<float> onUpdate{this};  // the end of every frame
};

}  // namespace Kelmar::inline Hoardkeep
