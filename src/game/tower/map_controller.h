#pragma once

#include "core/process_wide.h"
#include "engine/components.h"
#include "ui/display_elements.h"
#include "ui/state_control.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// The world's own pictures around the floors, and what drifts through its air. Its state is the world.
class MapUIPanel final : public StateControl<std::string> {
public:
    static const Ref<MapUIPanel>& instance() { return singleton<MapUIPanel>(); }
    void initialize(const std::string& mapID);

private:
    Part<SpriteElement> mapBg_{*this, "bg"}, topFloor_{*this, "top_floor"}, elevatorBase_{*this, "elevator_base"},
        foot_{*this, "foot"};
};

class MapController final : public engine::Component {
public:
    void initialize(const std::string& mapID) { MapUIPanel::instance()->initialize(mapID); }

private:
    void onCreated() override;

    BOOST_DESCRIBE_CLASS(MapController, (engine::Component), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
