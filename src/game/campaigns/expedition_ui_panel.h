#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/items/reward_views.h"
#include "game/shell/model_binders.h"
#include "rules/campaigns/expedition_controller.h"
#include "ui/timer.h"

namespace Kelmar::inline Hoardkeep {

// Choosing a route, the scout on his way, and the scout back with his finds.
enum class ExpeditionUIState { Selection, InProgress, Finish };
BOOST_DESCRIBE_ENUM(ExpeditionUIState, Selection, InProgress, Finish)
ExpeditionUIState stateOf(const std::optional<Ref<const ExpeditionRecord>>& expedition);

// A route on offer: where it leads, how long it takes and how much can be found. A tap sends the scout there.
class ExpeditionItemElement final : public StateButtonElement<ExpeditionRarity> {
public:
    explicit ExpeditionItemElement(const Ref<const ExpeditionRecord>& record);
    static std::string toTimerString(TimeSpan span);

private:
    Part<UISequence<RewardStateItemElement>> list_{*this, "rewardList"};
    Property<std::string> duration_{*this, "duration"};
};

// The map with its routes, or the land through which the scout walks.
class ExpeditionUIPanel final : public UIPanel<ExpeditionUIPanel> {
public:
    static constexpr int watchAdReduceTimeMins = 120;

    ExpeditionUIPanel();

private:
    void updateExpedition();
    void updateBackground(ExpeditionRarity rarity);
    void onClickRefresh();
    void onConfirmButtonClicked();

    Part<StateControl<ExpeditionUIState>> state_{*this, ""};
    Part<AnimatorElement> bgAnimator_{*this, ""};  // the land that passes by
    Part<TextureElement> bgTexture_{*this, "bg"};
    Part<SpriteElement> frontImage_{*this, "front"};
    Part<SkeleAnimationElement> dragonModel_{*this, "result_Dragon"};
    Part<ButtonElement> backButton_{*this, "backButton"}, refreshButton_{*this, "refreshButton"};
    Property<std::string> refreshCount_{refreshButton_, "refreshCount"};
    Part<UISequence<ExpeditionItemElement>> expeditionSelectionList_{state_, "expeditionList"};
    Part<StateControl<ExpeditionRarity>> info_{*this, "info"};
    Part<StateControl<ExpeditionUIState>> timerState_{info_, "clock"};
    Part<DateTimeTimer> timer_{timerState_, "timer"};
    Part<UISequence<RewardStateItemElement>> rewardList_{info_, "rewardList"};
    Part<StateButtonElement<ExpeditionUIState>> confirmButton_{info_, "confirmButton"};
    Ref<Registration> onExpeditionChangeReg_, onDailyLimitChangeReg_;
};

class ExpeditionState final : public ScreenState<ExpeditionState, ExpeditionUIPanel, HoardkeepState::UI_Expedition> {
public:
    void physicalBackButton() override { goToState(HoardkeepState::UI_WorldMap); }

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
