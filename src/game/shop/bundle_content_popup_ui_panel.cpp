/*
 * Lists the rewards of a bundle and turns the two buttons into the answer of a future. `inquire`
 * fills the panel inside the question, and `answer` closes both. Each reward becomes a row whose
 * state is its reward type.
 */
#include "game/shop/bundle_content_popup_ui_panel.h"

#include "game/items/reward_views.h"
#include "rules/texts/localization_resolver.h"
#include "rules/texts/sprite_resolver.h"

namespace Kelmar::inline Hoardkeep {

BundleItemElement::BundleItemElement(const Ref<const IReward>& reward) : StateControl(reward->type()) {
    // Souls and characters get an element of their own, kept in a member; anything else is a plain
    // sprite.
    if (const auto souls = as<const DragonSoulReward>(reward))
        attach(*(dragonSoul_ = make<DragonSoulItemElement>(*souls)), "DragonSoul");
    else if (const auto character = as<const CharacterReward>(reward))
        attach(*(character_ = make<CharacterIconElement>(*CharacterInfoResolver::getCharacterInfo(*character))),
               "Character");
    else
        item_.setContent(make<SpriteElement>(reward->spriteName()));
    write("name",
          reward->type() == RewardType::Subscription ? reward->localizedDescription() : reward->localizedTitle());
    // A reward without an amount text still shows a count, "x1".
    const std::string count = reward->amountText();
    write("count", count.empty() ? "x1" : count);
}

BundleContentPopupUIPanel::BundleContentPopupUIPanel() {
    buyButton.setLeftClick([this] { answer(true); });
    cancelButton.setLeftClick([this] { answer(false); });
}

Ref<Future<bool>> BundleContentPopupUIPanel::inquire(const Ref<const ProductInfo>& product) {
    if (!product->isBundle()) return Future<>::success(true);
    // The lambda borrows `product` by reference, so it has to run before `inquire` returns.
    return question_.ask(false, [&] {
        title_ = LocalizationResolver::localizeTitle(*product);
        cost_ = product->costText();
        std::vector<Ref<BundleItemElement>> content;
        for (const auto& reward : product->getRewards()) content.push_back(make<BundleItemElement>(reward));
        contentList_.setSequence(content);
        // A bundle of another category has no picture here, so the sprite is switched off rather
        // than left with the former one.
        const bool pictured = product->category == ProductCategory::Bundles;
        bundleSprite_.setEnabled(pictured);
        if (pictured) bundleSprite_.setSpriteName(SpriteResolver::getBundleSpriteName(product->productId));
        showPanel();
    });
}

// The panel goes first, because the answer can set off a purchase that opens the loading popup.
void BundleContentPopupUIPanel::answer(bool agreed) {
    hidePanel();
    question_.answer(agreed);
}

}  // namespace Kelmar::inline Hoardkeep
