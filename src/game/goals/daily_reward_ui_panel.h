#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/goals/claim_state.h"
#include "game/items/reward_views.h"
#include "game/shell/currency_item_element.h"
#include "rules/goals/daily_reward_controller.h"
#include "ui/timer.h"

namespace Kelmar::inline Hoardkeep {

// The calendar that the player wants to see.
struct DailyRewardStateParam final : TorqStage::StateParamOf<DailyRewardStateParam> {
    explicit DailyRewardStateParam(DailyRewardType type) : type(type) {}
    DailyRewardType type;
};

// A calendar that the player has, or only looks at.
enum class DailyRewardView { Normal, Preview };
BOOST_DESCRIBE_ENUM(DailyRewardView, Normal, Preview)

// A day of the calendar and its present.
class DailyRewardItemElement final : public StateControl<ClaimState> {
public:
    DailyRewardItemElement(DailyRewardType track, const DailyRewardItemInfo& day, ClaimState state);

private:
    Property<int> day_{*this, "day"};
    Part<StateControl<DailyRewardType>> typeState_{*this, "typeState"};
    Part<RewardItemElement> reward_{*this, ""};
};

// A month of presents, one a day. It follows the calendar that it shows.
class DailyRewardUIPanel final : public AnimatedPanel<DailyRewardUIPanel> {
public:
    DailyRewardUIPanel();
    void showPanel(DailyRewardType type);
    void showPanel() override;
    void hidePanel() override;

private:
    void inquire();
    void onClickedCollectButton();

    Part<StateControl<DailyRewardView>> state_{*this, ""};
    Part<StateControl<DailyRewardType>> typeState_{*this, "title"};
    Part<ButtonElement> cancelButton_{*this, "cancelButton"};
    Part<ActiveButton> collectButton_{*this, "collectButton"};
    ShopButton plusButton_;
    Part<UISequence<CurrencyItemElement>> currencies_{*this, "currencies"};
    Part<UISequence<DailyRewardItemElement>> dailyRewardList_{*this, ""};
    Part<DateTimeTimer> timer_{*this, "timer"};  // until the next present
    Part<ScrollRectElement> scrollRect_{*this, ""};
    Ref<Registration> onRecordChangeReg_;
};

class DailyRewardState final
    : public ScreenState<DailyRewardState, DailyRewardUIPanel, HoardkeepState::UI_DailyReward> {
public:
    void physicalBackButton() override { goToState(HoardkeepState::UI_Shop); }

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
