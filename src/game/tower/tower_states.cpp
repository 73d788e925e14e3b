/*
 * Leads the game from one world to the next and through a reset. Initialization loads the atlases,
 * then fills the pools, then builds and starts the tower, as a chain of futures that begins again
 * after a failure. Clean-up clears the old tower, empties the pools tied to its world and passes
 * the next map id back to initialization. Reset clears the running game and loads the save as it
 * is left, so that old and new data never meet.
 */
#include "game/tower/tower_states.h"

#include "game/shell/character_ui_spine.h"
#include "game/shell/currency_gain.h"
#include "game/shell/loading_ui_panel.h"
#include "game/shell/sprite_atlas_manager.h"
#include "game/tower/camera_controller.h"
#include "game/tower/dragon_controller.h"
#include "game/tower/hoardkeep_controller.h"
#include "game/tutorial/tutorial_check_state.h"
#include "game/tutorial/tutorial_controller.h"
#include "host/assets/asset_manager.h"
#include "rules/flow/reset_user_state_param.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/idle_cash_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/auto_save_controller.h"
#include "rules/save/save_load_handler.h"
#include "rules/tower/egg_info.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using TorqStage::AssetManager;
using TorqStage::attempt;
using Loading = Ref<FutureWithProgress<bool>>;

}  // namespace

void BattleInitializationState::onEnter(const Param& param, HoardkeepState) {
    const auto world = as<BattleInitializationStateParam>(param);
    load(world ? world->mapID : UserProfileController::instance()->mapID());
}

void BattleInitializationState::load(const std::string& mapID) {
    // The profile takes over the world only after the atlases have come and its floor picture was
    // found, so a world without pictures is not noted as the player's. What is thrown in the
    // middle step arrives in onComplete as a failed outcome.
    SpriteAtlasManager::instance()
        ->loadAtlas({"Atlas/map_" + mapID, "Atlas/tower", "Atlas/blows"})
        ->flatmap(attempt([this, mapID](bool) {
            if (!SpriteAtlasManager::instance()->getSprite("map_" + mapID + "_floor"))
                throw ArgumentError("The pictures of world " + mapID + " are missing");
            UserProfileController::instance()->setMapID(mapID);
            return loadTemplates(mapID);
        }))
        ->onComplete([this, mapID](const Validation<bool>& outcome) {
            if (!outcome.hasException()) return onGameAssetsLoaded(mapID);
            // Without its tower there is no game, so it is tried again until it works.
            Service<IPopups>::get().inquireException(outcome.exception())->onSuccess([this, mapID](auto) {
                // The new attempt starts in the next frame, outside the popup's own callback.
                NextFrame::execute([this, mapID] { load(mapID); });
            });
        });
}

// Counts first, then loads. Open floors set the number of eggs and life bars, and a dragon is
// loaded for as many floors as it works on. With four open floors and dragons A, A and B at work,
// that means four eggs, four bars, A for two and B for one.
Loading BattleInitializationState::loadTemplates(const std::string& mapID) {
    int unlocked = 0;
    OrderedMap<std::string, int> dragons;  // by id: on how many floors
    const auto& owned = InventoryController::instance()->dragonMap;
    for (const auto& floor : *UserProfileController::instance()->floorRecordByWorldMap->at(mapID)) {
        if (floor->status == FloorStatus::Normal) ++unlocked;
        // The floor names an owned item, not a kind of dragon; the lookup turns it into the id
        // that is counted. A floor whose item is not found adds nothing.
        if (const auto* dragon = owned->tryGetValue(floor->characterID)) ++dragons[(*dragon)->id];
    }
    // The floor pool goes by the full list of egg rows, not by the open floors. What
    // CurrencyGainPool and the dragons need joins the same list, so one future stands for it all.
    std::vector<Loading> loads{
        loadPool<FloorController>("Floor", "Templates/Floor",
                                  static_cast<int>(EggRowInfoManager::instance()->allValues().size())),
        loadPool<EggController>("Egg_1", "Characters/Dragon/Egg_1", unlocked),
        loadPool<TransporterController>("Transporter", "Templates/transporter", 3),
        loadPool<BankManagerController>("BankManager", "Templates/bank_manager", 1),
        loadEffect<EggDamageController>("EggDamage", "UI/Egg/EggDamage", 10),
        loadEffect<EggHPBarController>("EggHPBar", "UI/Egg/EggHPBar", unlocked),
        loadEffect<TowerProjectileController>("chips", "UI/Egg/chips", 5),
        loadEffect<TowerProjectileController>("burst", "UI/Egg/burst", 2),
        loadEffect<FloorUnlockAnimController>("unlockAnimation", "Templates/unlockAnimation", 1),
        loadEffect<DropCoinAnimController>("ani_drop_coin", "Templates/ani_drop_coin", 5)};
    for (const Loading& load : CurrencyGainPool::load()) loads.push_back(load);
    // The portraits come when they come; whoever shows one earlier waits for it.
    const auto& portraits = CharacterUISpinePool::instance();
    for (const auto& [id, count] : dragons) {
        const auto info = DragonInfoManager::instance()->get(id);
        if (!info) continue;
        loads.push_back(loadDragon(*info, count));
        portraits->request(info->uiModelName, [] {});
    }
    const auto all = FutureWithProgress<>::sequence(loads)->map([](const std::vector<bool>&) { return true; });
    // When everything is there already, the loading panel is not brought up for nothing.
    if (all->isCompleted()) return all;
    LoadingUIPanel::instance()->showPanel(true, "Loading_GameAssets");
    LoadingUIPanel::follow(all);
    return all;
}

void BattleInitializationState::onGameAssetsLoaded(const std::string& mapID) {
    // The tower has to be set up for the world before that world starts. The save comes after
    // both, so it records the world the player has just reached.
    const auto& tower = HoardkeepController::instance();
    tower->initialize(mapID);
    tower->startWorld();
    AutoSaveController::instance()->saveLocal();
    DevTutorialCheckState::instance()->startTutorialController();
    CameraController::instance()->setUpCamera();
}

void BattleInitializationState::onExit(HoardkeepState) {
    // Waits until the state is left, when the loading that needs the bundles is over. The panel is
    // hidden here as well, whether or not loadTemplates has shown it.
    AssetManager::instance()->flushBundles();
    LoadingUIPanel::instance()->hidePanel();
}

void BattleCleanUpState::showPanel(const Ref<StateParam>& param, HoardkeepState) {
    LoadingUIPanel::instance()->showPanel(false, "Loading_CleanUp");
    // Comes before the pools are flushed, because clearing the tower sends back what is still in
    // use.
    HoardkeepController::instance()->clear();
    // The next world brings along whom it needs.
    DragonControllerPool::instance()->flush();
    TowerProjectilePool::instance()->flush();
    EggControllerPool::instance()->flush();
    // This state has no world to fall back on: it has to be entered with a
    // BattleCleanUpStateParam.
    const auto next = as<BattleCleanUpStateParam>(param);
    goToState(HoardkeepState::BattleInitialization, std::make_shared<BattleInitializationStateParam>(next->nextMapID));
}

void ResetUserState::onEnter(const Param& param, HoardkeepState) {
    const auto asked = as<ResetUserStateParam>(param);
    // Whoever asks for the reset can pass a promise to learn how the load went. Without one a new
    // promise takes its place, and onExit need not tell the cases apart.
    loaded_ = asked ? asked->loaded : Promise<bool>();
    SaveLoadHandler::closeSnapshots();  // half of the game is about to go
    LoadingUIPanel::instance()->showPanel(false, "Loading_Reset");
    // The state object is used again for later resets, so the mark of the last one has to go.
    cleared_ = false;
    // Clearing is put off by a frame, which gives the panel time to appear. If another state has
    // taken over by then, nothing is left to do, as onExit has cleared the game.
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(1, [this] {
        if (!isCurrentGameState()) return;
        clearGame();
        goToState(HoardkeepState::TutorialCheck);
    });
}

// Reached from the schedule and from onExit, but does its work once per reset: the first call
// finds false and leaves true, the next one returns.
void ResetUserState::clearGame() {
    if (std::exchange(cleared_, true)) return;
    HoardkeepController::instance()->clear();
    IdleCashController::instance()->terminate();
    if (TutorialController::isActive()) TutorialController::instance()->stop();
    TorqStage::UI::UIController::instance()->forceCleanUpPopups();
}

// A save can only be loaded where no game is left, whatever has led out of here.
void ResetUserState::onExit(HoardkeepState) {
    clearGame();
    AutoSaveController::instance()->resetTimer();
    // Comes last: the load fills the places that clearGame has emptied, and its result completes
    // the promise.
    loaded_.completeWith([] { return SaveLoadHandler::loadFromLocalData(); });
}

}  // namespace Kelmar::inline Hoardkeep
