/*
 * Registers the screens, states and components of the bounties, the expeditions and the invasion
 * with the game. The invasion comes last, and only if it is open when this runs.
 */
#include "game/campaigns/bounty_camera_controller.h"
#include "game/campaigns/bounty_combat_controller.h"
#include "game/campaigns/bounty_combat_states.h"
#include "game/campaigns/bounty_mission_ui_panel.h"
#include "game/campaigns/expedition_ui_panel.h"
#include "game/campaigns/invasion_ui_panel.h"
#include "game/features.h"

// What leads out of the tower.
namespace Kelmar::inline Hoardkeep {

void addCampaigns(Features& game) {
    game.panel<BountyMissionUIPanel>("UIDragon/Bounty/bounty_mission_panel");
    game.panel<BountyMissionCombatUIPanel>("UIDragon/Bounty/bounty_mission_combat_panel");
    game.states<BountyMissionState, BountyCombatInitializationState, BountyMissionCombatState>();
    game.components<BountyCombatController, BountyCameraController, BountyEggController, ComponentSpineAnim>();
    game.panel<ExpeditionUIPanel>("UIDragon/Expedition/expedition_panel");
    game.states<ExpeditionState>();
    // The return skips everything below it, so whatever has to exist without an invasion must be
    // registered above this line.
    if (!InvasionController::isOpen) return;
    game.panel<InvasionUIPanel>("UIDragon/Invasion/invasion_panel");
    game.states<InvasionState>();
}

}  // namespace Kelmar::inline Hoardkeep
