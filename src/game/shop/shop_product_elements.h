#pragma once

#include "game/items/reward_views.h"
#include "game/shell/decorations.h"
#include "game/shop/banner_item_element.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/shop/subscription_info.h"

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
        write(BinderProperty::spriteNameProperty, reward_->spriteName());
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

// What comes once a day to whoever has it: `claim_card`.
class ShopDailyProductElement : public ShopProductElement {
public:
    // The banner is that of the product, or of what there is without one.
    template <class Shown>
    ShopDailyProductElement(const Ref<const ProductInfo>& info, const Shown& shown)
        : ShopProductElement(info), banner_(*this, "banner", shown) {}
    void init();

protected:
    virtual SubscriptionState state() const = 0;
    virtual std::string claimText() const = 0;
    virtual void open() = 0;  // what a tap does for whoever has it
    void localize() override { updateContent(); }
    void updateContent();

private:
    void onClickedButton() override;

    Part<StateControl<SubscriptionState>> state_{*this, ""};
    Part<DateTimeTimer> countdown_{*this, ""};  // to the next day
    Part<BannerItemElement> banner_;
};

// A delivery, which is taken here.
class ShopSubscriptionProductElement final : public ShopDailyProductElement {
public:
    explicit ShopSubscriptionProductElement(const Ref<const SubscriptionInfo>& subscription);

private:
    SubscriptionState state() const override;
    std::string claimText() const override { return "General_Button_Claim"; }
    void open() override;

    const SubscriptionType type_;
    Ref<Registration> subscriptionReg_;
};

// A calendar of presents, which has a screen of its own: `daily_card`. The free one is there for whoever has it.
class ShopDailyRewardProductElement final : public ShopDailyProductElement {
public:
    explicit ShopDailyRewardProductElement(const Ref<const DailyRewardInfo>& track);

private:
    SubscriptionState state() const override;
    std::string claimText() const override { return "General_Button_Collect"; }
    void open() override;

    const DailyRewardType type_;
    Part<ButtonElement> infoButton_{*this, "infoButton"};
    Part<AutoPlayTweenElement> notifier_{*this, "notifier", "notifier", true};
    Ref<Registration> recordReg_;
};

}  // namespace Kelmar::inline Hoardkeep
