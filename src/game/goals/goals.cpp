#include "game/features.h"
#include "game/goals/achievement_ui_panel.h"
#include "game/goals/daily_reward_ui_panel.h"
#include "game/goals/main_mission_ui_panel.h"

// The screens of what the player can aim for, and of what waits every day.
namespace Kelmar::inline Hoardkeep {

void addGoals(Features& game) {
    game.panel<DailyRewardUIPanel>("PanelUI/DailyReward/daily_reward_panel");
    game.panel<AchievementUIPanel>("PanelUI/Achievement/achievement_panel");
    game.panel<MainMissionUIPanel>("PanelUI/MainMission/main_mission_panel");
    game.states<DailyRewardState, AchievementState, MainMissionState>();
}

}  // namespace Kelmar::inline Hoardkeep
