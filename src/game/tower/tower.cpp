#include "game/features.h"
#include "game/tower/battle_state.h"
#include "game/tower/dragon_controller.h"
#include "game/tower/hoardkeep_controller.h"
#include "game/tower/tower_states.h"
#include "game/tower/tower_widgets.h"

namespace Kelmar::inline Hoardkeep {

void addTowerVerbs();

void addTower(Features& game) {
    addTowerVerbs();
    game.states<BattleInitializationState, BattleState, BattleCleanUpState, ResetUserState>();
    game.components<HoardkeepController, MapController, BankController, WarehouseController, DeliveryController,
                    ElevatorController>();
    game.components<FloorController, FloorStateMachine, FloorIdleState, FloorUnlockState, FloorUnblockState,
                    FloorSpawnEggState, FloorBattleState>();
    game.components<EggController, EggStateMachine, EggSpawnState, EggIdleState, EggDamageState, EggDieState,
                    EggFadeOutState>();
    game.components<TransporterController, TransporterStateMachine, TransporterIdleState, TransporterMoveState,
                    TransporterLoadMoneyState, TransporterOffloadMoneyState>();
    game.components<DragonController, TowerStateMachine, TowerIdleState, TowerAttackState>();
    game.components<EggDamageController, DropCoinAnimController, FloorUnlockAnimController, TowerProjectileController,
                    PressBounce>();
}

}  // namespace Kelmar::inline Hoardkeep
