#pragma once

#include "game/items/reward_views.h"
#include "game/shell/decorations.h"
#include "game/shop/banner_item_element.h"
#include "rules/shop/subscription_info.h"
#include "rules/texts/sprite_resolver.h"

// The goods of the shop, each with its picture and price. A tap asks, and buys.
namespace Kelmar::inline Hoardkeep {

// What follows the player's answer: the product is bought, and whatever goes wrong is told.
void purchase(const Ref<const ProductInfo>& product, const Ref<Future<bool>>& agreed);

class ShopProductElement : public ButtonElement {
public:
    explicit ShopProductElement(Ref<const ProductInfo> info);
    void init();
    const std::string& productId() const { return info_->productId; }

protected:
    virtual void onClickedButton();
    void onClickedBundleButton();  // shows all that lies in a bundle
    virtual void localize();       // writes every text anew

    const Ref<const ProductInfo> info_;
    Property<std::string> cost_{*this, "cost"};

private:
    Ref<Registration> languageReg_;
};

// A product with a banner of its own: `bundle_card`, `soul_card`, `banner_card`.
class ShopBundleProductElement final : public ShopProductElement {
public:
    explicit ShopBundleProductElement(const Ref<const ProductInfo>& info);

private:
    Part<BannerItemElement> banner_;
};

// A single thing that looks like itself, whatever it is.
template <class Reward>
class ShopItemProductElement : public ShopProductElement {
public:
    explicit ShopItemProductElement(const Ref<const ProductInfo>& info)
        : ShopProductElement(info), reward_(RewardDispatcher::decodeRewardAs<Reward>(info->rewards.at(0))) {
        write(BinderProperty::spriteNameProperty, SpriteResolver::getSpriteName(*reward_));
    }

protected:
    const Ref<const Reward> reward_;
};

class ShopHardCurrencyProductElement final : public ShopItemProductElement<CurrencyReward> {
public:
    explicit ShopHardCurrencyProductElement(const Ref<const ProductInfo>& info);
};

class ShopBoostProductElement final : public ShopItemProductElement<BoostReward> {
    using ShopItemProductElement::ShopItemProductElement;
    void localize() override;
};

class ShopChestProductElement final : public ShopItemProductElement<ChestReward> {
public:
    explicit ShopChestProductElement(const Ref<const ProductInfo>& info);

private:
    void localize() override;

    Part<ButtonElement> infoButton_{*this, "infoButton"};
};

// Shows what it would give now.
class ShopInstantCashProductElement final : public ShopItemProductElement<InstantCashReward> {
public:
    explicit ShopInstantCashProductElement(const Ref<const ProductInfo>& info);

private:
    void localize() override;

    InstantCashWorth worth_;
};

enum class SubscriptionState { NotOwned, Ready, Countdown };
BOOST_DESCRIBE_ENUM(SubscriptionState, NotOwned, Ready, Countdown)

// Something that comes once a day after it was bought, and is taken here: `claim_card`.
class ShopSubscriptionProductElement final : public ShopProductElement {
public:
    explicit ShopSubscriptionProductElement(const Ref<const SubscriptionInfo>& subscription);

private:
    void onClickedButton() override;
    void localize() override { updateContent(); }
    void updateContent();

    const SubscriptionType type_;
    Part<StateControl<SubscriptionState>> state_{*this, ""};
    Part<DateTimeTimer> countdown_{*this, ""};  // to the next delivery
    Part<BannerItemElement> banner_;
    Ref<Registration> subscriptionReg_, dayReg_;
};

}  // namespace Kelmar::inline Hoardkeep
