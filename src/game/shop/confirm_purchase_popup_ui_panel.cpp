/*
 * Shows one product with its price and resolves a future with the player's choice. `inquire` fills
 * the widgets, as a bundle or through `show` for the first reward, and only then opens the
 * question. Both buttons end in `answer`.
 */
#include "game/shop/confirm_purchase_popup_ui_panel.h"

#include "core/localized_exception.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {

ConfirmPurchasePopupUIPanel::ConfirmPurchasePopupUIPanel() {
    confirmButton.setLeftClick([this] { answer(true); });
    backButton.setLeftClick([this] { answer(false); });
}

Ref<Future<bool>> ConfirmPurchasePopupUIPanel::inquire(const Ref<const ProductInfo>& product) {
    // Checked before any widget is written, so the panel goes on showing the product that the open
    // question is about.
    if (question_.isOpen())
        return Future<>::failure<bool>(LocalizedException("Exception_Purchasing_DuplicatedPurchaseRequest"));
    if (product->isBundle()) {
        itemController_.setCurrentState(RewardType::NonConsumable);
        icon_.setSpriteName(SpriteResolver::getBundleSpriteName(product->productId));
        name_ = LocalizationResolver::localizeTitle(*product);
    } else {
        // `at(0)` throws for a product without rewards, which happens before a question is open.
        show(*product->getRewards().at(0));
    }
    cost_ = product->costText();
    return question_.ask(false, [this] { showPanel(); });
}

void ConfirmPurchasePopupUIPanel::show(const IReward& reward) {
    const RewardType type = reward.type();
    // Souls are turned away before the state or any text changes.
    if (type == RewardType::DragonSoul) throw ArgumentError("Unhandled Item Data Type: " + toText(type));
    itemController_.setCurrentState(type);
    name_ = reward.localizedDescription();
    // A character is shown by its model, so the icon, amount and duration below are not written
    // for it.
    if (const auto* character = dynamic_cast<const CharacterReward*>(&reward))
        return dragonSpine_.setModel(characterInfo(character->characterType, character->id)->uiModelName);
    icon_.setSpriteName(reward.spriteName());
    // An amount of 500 reads "x500".
    if (const auto* money = dynamic_cast<const CurrencyReward*>(&reward)) amount_ = "x" + toText(money->amount);
    duration_ = reward.durationText();
}

void ConfirmPurchasePopupUIPanel::answer(bool agreed) {
    hidePanel();
    question_.answer(agreed);
}

void ConfirmPurchasePopupUIPanel::hidePanel() {
    // Clearing sits in the override, so that it goes with each hiding and not just with an answer.
    dragonSpine_.clearModel();
    AnimatedPopupUIPanelElement::hidePanel();
}

}  // namespace Kelmar::inline Hoardkeep
