#pragma once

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

    ServiceMode serviceMode = ServiceMode::Development;
    bool showTutorial = true, loadBundle = true, allowPlayFab = true;
    float idleTimer = 0;               // seconds until power saving while nobody plays
    SmartEvent<float> onUpdate{this};  // the end of every frame
};

}  // namespace Kelmar::inline Hoardkeep
