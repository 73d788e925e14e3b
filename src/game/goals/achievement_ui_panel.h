#pragma once

#include "core/scheduling/scheduler.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/goals/claim_state.h"
#include "game/items/reward_views.h"
#include "game/shell/decorations.h"
#include "rules/flow/notify_controller.h"
#include "rules/goals/achievement_controller.h"
#include "rules/goals/daily_mission_controller.h"

namespace Kelmar::inline Hoardkeep {

// A row of the achievements or of today's missions: what is wanted, how far the player has come, and the reward. It
// stays while its record is replaced, and writes only what looks different then.
class GoalElement final : public StateButtonElement<ClaimState> {
public:
    GoalElement();
    void show(const AchievementRecord& achievement);
    void show(const DailyMissionRecord& mission);

    bool canClaim() const { return currentState() == ClaimState::Current; }
    bool claimReward();  // or tells the player why not

private:
    void showText(const std::string& title, const std::string& description, const std::string& reward);
    void showProgress(const BigIntFloat& progress, const BigInt& target, bool claimed);

    Property<std::string> title_{*this, "title"}, description_{*this, "description"}, progress_{*this, "progress"};
    Part<UIElement> progressFill_{*this, "progressFill"};
    Property<float> fillPercent_{progressFill_, BinderProperty::fillPercentProperty};
    Part<SubUIElement<RewardItemElement>> reward_{*this, ""};
    std::string shownReward_;
    Function<Validation<Ref<const IReward>>> claim_;
};

// The pages of the screen.
enum class AchievementTab { Achievement, DailyMission };
BOOST_DESCRIBE_ENUM(AchievementTab, Achievement, DailyMission)

// Today's missions and the achievements, what can be claimed first. Today's need the server's clock.
class AchievementUIPanel final : public AnimatedPanel<AchievementUIPanel> {
public:
    AchievementUIPanel();
    void showPanel() override;
    void hidePanel() override;

private:
    using Rows = UISequence<GoalElement>::Rows;

    void goToState(AchievementTab tab);
    Rows makeRows(AchievementTab tab);
    void updateClaimAllButton();
    void onClaimAllButtonClicked();

    Part<StateControl<AchievementTab>> state_{*this, ""};
    Part<ButtonElement> cancelButton_{*this, "cancelButton"};
    Part<StateButtonElement<AchievementTab>> achievementButton_{*this, "achievementButton"},
        dailyMissionButton_{*this, "dailyMissionButton"};
    Part<NotifierElement> achievementNotifier_{achievementButton_, "notifier", NotifyController::ACHIEVEMENT};
    Part<ScrollRectElement> scrollRect_{*this, ""};
    Part<UIElement> dailyMissionWarningText_{*this, "dailyMissionWarningText"};
    Property<std::string> warning_{dailyMissionWarningText_, "value"};
    Part<ActiveButton> claimAllButton_{*this, "claimAllButton"};
    Part<UISequence<GoalElement>> list_{*this, ""};
    Ref<Registration> listReg_;
};

class AchievementState final : public SheetState<AchievementState, AchievementUIPanel, HoardkeepState::UI_Achievement> {
};

}  // namespace Kelmar::inline Hoardkeep
