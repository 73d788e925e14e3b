#pragma once

#include "engine/animator.h"
#include "engine/figure.h"
#include "ui/panel_elements.h"
#include "ui/timer.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// What lies over the arena: the opening, the clock, the way out, and in the end the victory or the defeat.
class BountyMissionCombatUIPanel final : public UIPanel<BountyMissionCombatUIPanel> {
public:
    BountyMissionCombatUIPanel();
    void setUp(double combatDuration, const std::string& combatTitle);  // seconds
    void showOutlaw(const std::string& spriteName);                     // on his posters
    void showPanel() override;
    void hidePanel() override;

    void pauseTimer() { combatTimer_.pause(); }
    void startVictoryAnimation() { victory_.show(); }
    void startLoseAnimation() { defeat_.show(); }

private:
    struct Ending : AnimatorElement {
        void show() {
            setEnabled(true);
            setAnimatorState("show");
        }
        Part<ButtonElement> closeButton{*this, "closeButton"};
    };

    void startAnimationFinished();
    void onTimeUp();
    void onCancelClicked();
    void victoryFinishBtnClicked();
    void loseFinishBtnClicked();

    Part<ButtonElement> cancelBtn_{*this, "cancel"};
    Part<AnimatorElement> startAnimator_{*this, "ani_startCombat"};
    Part<Ending> victory_{*this, "ani_victory"}, defeat_{*this, "ani_defeat"};
    Part<SpriteElement> wanted_{startAnimator_, "outlaw"}, stillWanted_{defeat_, "outlaw"};
    Part<CountdownTimer> combatTimer_{*this, "combatTimer"};
    Property<std::string> missionTitle_{*this, "missionTitle"};
    double combatDuration_ = 10;
};

// The two figures of the victory, moved by the events of its animation.
class ComponentSpineAnim final : public engine::Component, public engine::AnimationListener {
    void onAnimationEvent(const std::string& name) override;

    engine::Link<engine::Figure> monster_, agent_;
    BOOST_DESCRIBE_CLASS(ComponentSpineAnim, (engine::Component), (), (), (monster_, agent_))
};

}  // namespace Kelmar::inline Hoardkeep
