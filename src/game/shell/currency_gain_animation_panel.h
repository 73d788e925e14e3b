#pragma once

#include "core/process_wide.h"
#include "ui/display_elements.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqStage::UI;

// Gems that burst out in the middle of a screen, fly to the upper bar and are the player's once they are there. A
// screen that wants to hand out hard currency this way attaches the panel to its own model, and puts the template
// UI/CurrencyGainAnimation/gain_reward into its look.
class CurrencyGainAnimationPanel final : public UIElement {
public:
    static const Ref<CurrencyGainAnimationPanel>& instance() { return singleton<CurrencyGainAnimationPanel>(); }
    CurrencyGainAnimationPanel();

    // While it still plays, another amount joins the first.
    void playGainRewardAnim(int amount);

private:
    void tweenEnded(const std::string& name);

    Part<TweenElement> gainRewardTween_{*this, "ani_gain_cash"};
    int rewardGained_ = 0;
};

}  // namespace Kelmar::inline Hoardkeep
