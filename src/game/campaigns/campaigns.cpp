#include "game/campaigns/expedition_ui_panel.h"
#include "game/features.h"

// What leads out of the tower.
namespace Kelmar::inline Hoardkeep {

void addCampaigns(Features& game) {
    game.panel<ExpeditionUIPanel>("UIDragon/Expedition/expedition_panel");
    game.states<ExpeditionState>();
}

}  // namespace Kelmar::inline Hoardkeep
