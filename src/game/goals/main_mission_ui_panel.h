#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/goals/claim_state.h"
#include "game/items/reward_views.h"
#include "rules/goals/main_mission_controller.h"

namespace Kelmar::inline Hoardkeep {

// A mission on the way: done, present, or the next one.
class MainMissionItemElement final : public StateControl<ClaimState> {
public:
    explicit MainMissionItemElement(const MainMissionInfo& mission);
    // `ahead` is how many missions it comes after the present one. True when it needs another look.
    bool updateMissionState(int ahead, bool cleared);

private:
    void onClaimButtonClicked();

    const int missionId_;
    Property<int> number_{*this, "number"};
    Property<std::string> title_{*this, "title"}, description_{*this, "description"};
    Part<SubUIElement<RewardItemElement>> reward_{*this, ""};
    Part<UIElement> nextMissionLine_{*this, "nextMissionLine"};
    Part<ActiveButton> claimButton_{*this, "claimButton"};
};

// The way to the top: all missions that are done, the present one and the next. Each look is a template of its own,
// since those that are done become many.
class MainMissionUIPanel final : public AnimatedPanel<MainMissionUIPanel> {
public:
    MainMissionUIPanel();
    void showPanel() override;
    void hidePanel() override;

private:
    void showMissions(const Ref<const MainMissionRecord>& current);

    Part<ButtonElement> backButton_{*this, "backButton"};
    Part<ScrollRectElement> scrollRect_{*this, ""};
    Part<UIKeyedSequence<MainMissionItemElement>> missionList_{
        *this, "", [](const Ref<MainMissionItemElement>& mission) { return toText(mission->currentState()); }};
    Part<UIElement> top_{*this, "top"};  // reached with the last mission
    const Ref<MutableSeq<Ref<MainMissionItemElement>>> missions_ = make<MutableSeq<Ref<MainMissionItemElement>>>();
    Ref<Registration> currentReg_;
};

class MainMissionState final : public SheetState<MainMissionState, MainMissionUIPanel, HoardkeepState::UI_MainMission> {
};

}  // namespace Kelmar::inline Hoardkeep
