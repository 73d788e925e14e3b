#pragma once

#include "game/items/character_views.h"
#include "game/shell/question.h"
#include "rules/shop/product_info.h"
#include "ui/panel_elements.h"

namespace Kelmar::inline Hoardkeep {

// One thing that lies in a bundle.
class BundleItemElement final : public StateControl<RewardType> {
public:
    explicit BundleItemElement(const Ref<const IReward>& reward);

private:
    Part<SubUIElement<SpriteElement>> item_{*this, ""};
    Ref<DragonSoulItemElement> dragonSoul_;
    Ref<CharacterIconElement> character_;
};

// Shows everything that lies in a bundle, and asks whether the player wants to buy it.
class BundleContentPopupUIPanel final : public AnimatedPopupPanel<BundleContentPopupUIPanel> {
public:
    BundleContentPopupUIPanel();
    // True at once for a product that is no bundle. The next question refuses one that is still open.
    Ref<Future<bool>> inquire(const Ref<const ProductInfo>& product);
    void cleanUp() override { question_.answer(false); }

    Part<ButtonElement> buyButton{*this, "buyButton"}, cancelButton{*this, "cancelButton"};

private:
    void answer(bool agreed);

    Part<UISequence<BundleItemElement>> contentList_{*this, ""};
    Part<SpriteElement> bundleSprite_{*this, "bundleImage"};
    Property<std::string> title_{*this, "title"}, cost_{buyButton, "cost"};
    Question<bool> question_;
};

}  // namespace Kelmar::inline Hoardkeep
