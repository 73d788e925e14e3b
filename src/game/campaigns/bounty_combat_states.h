#pragma once

#include "futures/future_with_progress.h"
#include "game/campaigns/bounty_mission_combat_ui_panel.h"
#include "game/flow/ui_panel_game_state.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

// Who goes, and against whom.
struct BountyCombatInitializationStateParam final : TorqStage::StateParamOf<BountyCombatInitializationStateParam> {
    BountyCombatInitializationStateParam(std::vector<Ref<const DragonItem>> selectedTowers, Difficulty difficulty)
        : selectedTowers(std::move(selectedTowers)), difficulty(difficulty) {}
    std::vector<Ref<const DragonItem>> selectedTowers;
    Difficulty difficulty;
};

// Loads what a fight needs, sets the arena up and goes there. The ticket has been paid: whoever gets no fight for it,
// has it back.
class BountyCombatInitializationState final : public UIPanelGameState<BountyCombatInitializationState> {
    using Fight = BountyCombatInitializationStateParam;
    using Loading = Ref<FutureWithProgress<bool>>;

    HoardkeepState gameState() const override { return HoardkeepState::BountyCombatInitialization; }
    MenuUIType showMenuUI() const override { return MenuUIType::None; }
    UIPanelElement* myPanel() const override { return nullptr; }
    bool enableMainCamera() const override { return false; }
    bool allowTutorial() const override { return false; }
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;

    Loading loadAssets(const Fight& fight, const BountyMissionItemInfo& mission);
    static void setupLevel(const Fight& fight, const BountyMissionItemInfo& mission);
    void onFailure(const Exception& error);

    Ref<const Fight> fight_;  // that is being set up
    Loading scene_;           // of the arena, which stays
};

// The fight on the screen. Nothing leads out of it but its own buttons.
class BountyMissionCombatState final
    : public ScreenState<BountyMissionCombatState, BountyMissionCombatUIPanel, HoardkeepState::BountyCombat> {
public:
    void bountyMissionLose();  // unless the fight is won already

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
    void onExit(HoardkeepState nextState) override;
};

}  // namespace Kelmar::inline Hoardkeep
