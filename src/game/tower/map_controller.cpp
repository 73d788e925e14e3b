/*
 * Dresses the backdrop of a world: the map id becomes part of four sprite names, so "7" gives
 * "map_7_bg" and "map_7_lift_top", and is the panel's state too.
 */
#include "game/tower/map_controller.h"

#include "ui/scope.h"

namespace Kelmar::inline Hoardkeep {

void MapUIPanel::initialize(const std::string& mapID) {
    const std::string map = "map_" + mapID;
    mapBg_.setSpriteName(map + "_bg");
    topFloor_.setSpriteName(map + "_floor_top");
    elevatorBase_.setSpriteName(map + "_lift_top");
    foot_.setSpriteName(map + "_foot");
    setCurrentState(mapID);
}

void MapController::onCreated() { object().get<TorqScope>()->setProperty(MapUIPanel::instance()->map()); }

}  // namespace Kelmar::inline Hoardkeep
