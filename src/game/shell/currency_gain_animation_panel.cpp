/*
 * Adds up amounts of hard currency while gems burst and fly, and credits the sum when the tween
 * "gainReward" ends. Two more tweens start along with it, and the end of each calls tweenEnded,
 * which starts its second half.
 */
#include "game/shell/currency_gain_animation_panel.h"

#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {

CurrencyGainAnimationPanel::CurrencyGainAnimationPanel() {
    gainRewardTween_.setTweenFinishCallback([this](const std::string& name) { tweenEnded(name); });
}

void CurrencyGainAnimationPanel::playGainRewardAnim(int amount) {
    rewardGained_ += amount;
    gainRewardTween_.setEnabled(true);
    for (const auto* tween : {"gainReward", "gainRewardMove1a", "gainRewardMove2a"}) gainRewardTween_.startTween(tween);
}

// The gems burst apart, then fly to their place.
void CurrencyGainAnimationPanel::tweenEnded(const std::string& name) {
    if (name == "gainRewardMove1a") return gainRewardTween_.startTween("gainRewardMove1b");
    if (name == "gainRewardMove2a") return gainRewardTween_.startTween("gainRewardMove2b");
    if (name != "gainReward") return;
    gainRewardTween_.setEnabled(false);
    // Taking the sum sets it back to zero: 5 and then 3 in one run are credited as 8, and the next
    // run counts from nothing.
    UserProfileController::instance()->addMoney(CurrencyType::HardCurrency, std::exchange(rewardGained_, 0));
}

}  // namespace Kelmar::inline Hoardkeep
