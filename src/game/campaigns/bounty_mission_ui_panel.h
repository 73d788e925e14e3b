#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/items/reward_views.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "ui/element_collections.h"
#include "ui/state_control.h"
#include "ui/timer.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// A poster: an outlaw, what he stands, and what is paid for him. Its button leads to the fight.
class BountyMissionItemUI final : public UIElement {
public:
    explicit BountyMissionItemUI(const BountyMissionRecord& record);

private:
    static void onClickStartButton(Difficulty difficulty, int maxAgent);
    static void startMission(Difficulty difficulty, const std::vector<Ref<const DragonItem>>& dragons);

    Part<ButtonElement> startButton_{*this, "start_btn"};
    Part<SpriteElement> eggSprite_{*this, "eggSprite"};
    Part<StateControl<Difficulty>> flag_{*this, "flag"};
    Part<UISequence<RewardItemElement>> rewardList_{*this, "rewardList"};
};

// The wall with the posters, and the tickets that a fight costs. The posters hang there while the screen is open.
class BountyMissionUIPanel final : public UIPanel<BountyMissionUIPanel> {
public:
    BountyMissionUIPanel();
    void showPanel() override;
    void hidePanel() override;

private:
    void countTickets();
    void showTickets();
    static void onClickRefreshBtn();

    Part<ButtonElement> refreshBtn_{*this, "refreshBtn"}, backBtn_{*this, "backButton"};
    Part<UISequence<BountyMissionItemUI>> bountyMissionList_{*this, "bountyMissionList"};
    Part<CountdownTimer> bountyTicketTimer_{*this, "bountyTicketTimer"};  // to the next one
    Property<int> remaining_{*this, "remaining"}, max_{*this, "max"}, refreshCount_{refreshBtn_, "refreshCount"};
    RegistrationGroup dailyLimitReg_;
};

class BountyMissionState final
    : public ScreenState<BountyMissionState, BountyMissionUIPanel, HoardkeepState::UI_BountyMission> {
public:
    void physicalBackButton() override { goToState(HoardkeepState::UI_WorldMap); }

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
