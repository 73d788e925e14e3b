#include "game/campaigns/bounty_combat_states.h"

#include "game/campaigns/bounty_camera_controller.h"
#include "game/campaigns/bounty_combat_controller.h"
#include "game/items/select_dragon_popup_ui_panel.h"
#include "game/shell/audio_controller.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "game/shell/sprite_atlas_manager.h"
#include "rules/flow/shell_service.h"
#include "rules/goals/daily_limit_controller.h"

namespace Kelmar::inline Hoardkeep {

using TorqStage::AssetManager;
using TorqStage::attempt;

void BountyCombatInitializationState::showPanel(const Ref<StateParam>& param, HoardkeepState) {
    LoadingPopupUIPanel::instance()->inquire("LoadingLabel_Loading");
    const auto fight = fight_ = as<const Fight>(param);
    const auto mission =
        BountyMissionController::instance()->bountyMissionRecordMap->at(fight->difficulty)->missionInfo();
    loadAssets(*fight, mission)->onComplete([this, fight, mission](const Validation<bool>& loaded) {
        if (fight != fight_) return;  // the player has left meanwhile
        if (loaded.hasException()) return onFailure(loaded.exception());
        try {
            setupLevel(*fight, mission);
        } catch (...) {
            return onFailure(Exception::current());
        }
        goToState(HoardkeepState::BountyCombat);
    });
}

BountyCombatInitializationState::Loading BountyCombatInitializationState::loadAssets(
    const Fight& fight, const BountyMissionItemInfo& mission) {
    if (!scene_ || scene_->isFailure()) scene_ = TorqStage::LocalResourceLoader::loadSceneAsync("bounty_combat", true);
    std::vector<Loading> loads{
        scene_,
        SpriteAtlasManager::instance()
            ->loadAtlas({"Atlas/bountyMap"})
            ->flatmap(attempt([picture = mission.mapSprite()](bool) {
                if (!SpriteAtlasManager::instance()->getSprite(picture))
                    throw ArgumentError("The picture " + picture + " is missing");
                return true;
            })),
        loadPool<BountyEggController>(mission.templateName, "BountyMission/Monsters/" + mission.templateName, 1)};
    for (const auto& dragon : fight.selectedTowers) loads.push_back(loadDragon(*dragon->dragonInfo(), 1));
    return FutureWithProgress<>::sequence(loads)->map([](const std::vector<bool>&) { return true; });
}

void BountyCombatInitializationState::setupLevel(const Fight& fight, const BountyMissionItemInfo& mission) {
    BountyCombatController::instance()->setupCombat(fight.difficulty, fight.selectedTowers);
    BountyMissionCombatUIPanel::instance()->setUp(mission.fightDuration, mission.displayMissionName.localized());
    BountyMissionCombatUIPanel::instance()->showOutlaw(mission.spriteName);
}

void BountyCombatInitializationState::onFailure(const Exception& error) {
    if (const auto& arena = BountyCombatController::instance()) arena->cleanUp();
    goToState(HoardkeepState::UI_BountyMission);
    tellFailure(error);
}

void BountyCombatInitializationState::onExit(HoardkeepState nextState) {
    fight_ = {};
    if (nextState != HoardkeepState::BountyCombat)
        DailyLimitController::instance()->addDailyLimit(DailyLimitType::BountyMission_tickets, 1);
    AssetManager::instance()->flushBundles();
    SelectDragonPopupUIPanel::instance()->cleanUpAndHide();
    LoadingPopupUIPanel::instance()->hidePanel();
}

void BountyMissionCombatState::bountyMissionLose() { BountyCombatController::instance()->handleGameOver(); }

void BountyMissionCombatState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    BGMController::instance()->playBGM("Fight");
    UIPanelGameState::showPanel(param, prevState);
}

void BountyMissionCombatState::onExit(HoardkeepState nextState) {
    const auto& arena = BountyCombatController::instance();
    // Whoever was called away has neither lost nor given up.
    if (nextState == HoardkeepState::UI_IdleCashGain && !arena->gameOver() && !arena->wonTheGame())
        DailyLimitController::instance()->addDailyLimit(DailyLimitType::BountyMission_tickets, 1);
    arena->cleanUp();
    BountyCameraController::instance()->resetCameraPosition();
    UIPanelGameState::onExit(nextState);
}

}  // namespace Kelmar::inline Hoardkeep
