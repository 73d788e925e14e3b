#include "game/items/confirm_receive_inventory_popup_ui_panel.h"

#include "engine/time.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/currency_gain.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {

ConfirmReceiveInventoryPopupUIPanel::ConfirmReceiveInventoryPopupUIPanel() {
    attach(state_);
    useButton.setEnabled(false);
    confirmButton.setLeftClick([this] { displayNext(); });
}

Ref<Future<bool>> ConfirmReceiveInventoryPopupUIPanel::showQueue() {
    if (queue_.empty() || Service<IShellService>::get().tutorialActive()) return Future<>::success(false);
    return question_.ask(Error("Expired"), [this] { displayNext(); });
}

void ConfirmReceiveInventoryPopupUIPanel::displayNext() {
    hidePanel();
    if (queue_.empty()) {
        // Nothing hides them any more.
        if (std::exchange(coinsDue_, false))
            CurrencyGainPool::play(currencyOf(UserProfileController::instance()->mapID()));
        return question_.answer(true);
    }
    const Ref<const IReward> reward = queue_.front();
    queue_.pop_front();
    fill(reward);
    showPanel();
    TorqStage::UI::WidgetAudioManager::playOneShot("event:/Game/Received");
}

void ConfirmReceiveInventoryPopupUIPanel::fill(const Ref<const IReward>& reward) {
    const RewardType type = reward->type();
    state_.setCurrentState(type);
    itemName_ = reward->localizedTitle();
    count_ = reward->amountText();
    useButton.setEnabled(type == RewardType::Boost || type == RewardType::InstantCash);
    useButton.setLeftClick([this, reward] { onClickUse(*reward); });
    switch (type) {
        case RewardType::Character:
            character_.setModel(
                CharacterInfoResolver::getCharacterInfo(static_cast<const CharacterReward&>(*reward))->uiModelName);
            break;
        case RewardType::Subscription:
        case RewardType::DailyReward:
        case RewardType::NonConsumable:
            iapItem_.setContent(make<SpriteElement>(reward->spriteName()));
            break;
        default:
            rewardItem_.setContent(make<RewardItemInnerElement>(reward));
    }
}

void ConfirmReceiveInventoryPopupUIPanel::onClickUse(const IReward& reward) {
    constexpr double doubleTap = 0.3;
    if (engine::Time::unscaled() - usedAt_ < doubleTap) return;
    usedAt_ = engine::Time::unscaled();
    const auto used = useItem(reward);
    if (used.hasException()) {
        ConfirmationPopupUIPanel::instance()->inquireException(used.exception(), "OK");
        return;
    }
    coinsDue_ |= reward.type() == RewardType::InstantCash;
    displayNext();
}

Validation<bool> ConfirmReceiveInventoryPopupUIPanel::useItem(const IReward& reward) {
    const auto& inventory = InventoryController::instance();
    if (const auto* cash = dynamic_cast<const InstantCashReward*>(&reward))
        return inventory->useInstantCash(cash->duration);
    if (const auto* boost = dynamic_cast<const BoostReward*>(&reward))
        return inventory->useBoost(boost->multiplier, boost->duration);
    return LocalizedException::invalidOperation();
}

}  // namespace Kelmar::inline Hoardkeep
