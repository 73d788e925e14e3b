/*
 * Makes the tower known to the game: it installs the ITowerService implementation, adds the script
 * verbs, then registers the flow states and the components group by group. The service keeps no
 * data of its own. It passes calls on to the profile, the television drops or the tower
 * controller, which it looks up anew each time.
 */
#include "game/features.h"
#include "game/tower/battle_state.h"
#include "game/tower/camera_controller.h"
#include "game/tower/dragon_controller.h"
#include "game/tower/hoardkeep_controller.h"
#include "game/tower/tower_states.h"
#include "game/tower/tower_widgets.h"
#include "rules/flow/tower_service.h"
#include "rules/money/tv_drop_controller.h"
#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {

namespace {

class TowerService final : public ITowerService {
    void startAccumulateIdleCash() override {
        auto& profile = *UserProfileController::instance();
        // The world is read from the profile at the moment of the call, so the cash starts to
        // gather for the one that is current then.
        profile.startAccumulateIdleCash(profile.mapID());
    }
    void checkNewSession(TimeSpan away) override { TVDropController::instance()->checkNewSession(away); }
    void setMainCamera(bool enabled) override {
        // Without a tower the request is dropped and not kept for later.
        if (const auto& tower = HoardkeepController::instance()) tower->setMainCamera(enabled);
    }
};

}  // namespace

// Defined in tower_script.cpp. Signature and namespace must match the definition there, or the
// program does not link.
void addTowerVerbs();

void addTower(Features& game) {
    Service<ITowerService>::install(std::make_shared<TowerService>());
    addTowerVerbs();
    game.states<BattleInitializationState, BattleState, BattleCleanUpState, ResetUserState>();
    game.components<HoardkeepController, CameraController, CameraResizer, MapController, BankController,
                    WarehouseController, DeliveryController>();
    // A controller, its state machine and that machine's states stand together, here and in the
    // groups below for floors, eggs, transporters, bank managers and dragons.
    game.components<ElevatorController, ElevatorStateMachine, ElevatorIdleState, ElevatorMoveState,
                    ElevatorLoadMoneyState, ElevatorOffloadMoneyState>();
    game.components<FloorController, FloorStateMachine, FloorIdleState, FloorUnlockState, FloorUnblockState,
                    FloorSpawnEggState, FloorBattleState>();
    game.components<EggController, EggStateMachine, EggSpawnState, EggIdleState, EggDamageState, EggDieState,
                    EggFadeOutState>();
    game.components<TransporterController, TransporterStateMachine, TransporterIdleState, TransporterMoveState,
                    TransporterLoadMoneyState, TransporterOffloadMoneyState>();
    game.components<BankManagerController, BankManagerStateMachine, BankManagerSpawnState, BankManagerIdleState,
                    BankManagerSkillState, BankManagerCooldownState>();
    game.components<DragonController, TowerStateMachine, TowerIdleState, TowerAttackState>();
    game.components<EggDamageController, EggHPBarController, DropCoinAnimController, FloorUnlockAnimController,
                    TowerProjectileController, PressBounce>();
}

}  // namespace Kelmar::inline Hoardkeep
