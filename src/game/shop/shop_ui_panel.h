#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/shell/currency_item_element.h"
#include "game/shop/offer_button.h"
#include "game/shop/shop_product_elements.h"
#include "rules/flow/notify_controller.h"

namespace Kelmar::inline Hoardkeep {

// Everything that is for sale, section by section.
class ShopUIPanel final : public AnimatedPanel<ShopUIPanel> {
public:
    ShopUIPanel();
    using AnimatedUIPanelElement::showPanel;
    void showPanel(float yPos);  // 1 is the top of the list
    void hidePanel() override;

private:
    template <class Row>
    using Section = Part<UISequence<Row>>;

    void updateProducts();
    static void onClickedOfferwall();

    Part<TweenElement> topBar_{*this, "topBar"};  // comes when the panel is there
    UISequence<CurrencyItemElement> currencies_;
    ButtonElement cancelButton_;
    Part<ScrollRectElement> scrollView_{*this, ""};

    Part<OfferButton> package_{*this, "Package"};
    Section<ShopBundleProductElement> bundleList_{*this, "Bundle"}, addonList_{*this, "Addon"},
        dragonSoulList_{*this, "DragonSoul"};
    Part<NotifierElement> soulNotifier_{dragonSoulList_, "notifier", NotifyController::SHOP_SOUL};
    Section<ShopHardCurrencyProductElement> hardcurrencyList_{*this, "HardCurrency"};
    Section<ShopBoostProductElement> boostList_{*this, "Boost"};
    Part<UIElementMap<ShopSubscriptionProductElement>> deliveryUIMap_{*this, "DailyDelivery"};
    Section<ShopDailyRewardProductElement> dailyRewardList_{*this, "DailyReward"};
    Section<ShopInstantCashProductElement> instantCashList_{*this, "InstantCash"};
    Section<ShopChestProductElement> chestList_{*this, "Chest"};
    Part<BannerItemElement> offerwall_{*this, "Offerwall", "banner_offerwall", "ShopUI_Offerwall"};
    Ref<Registration> purchasedReg_, boughtReg_, awakenReg_, bountyReg_, accessoriesReg_;
};

class ShopState final : public ScreenState<ShopState, ShopUIPanel, HoardkeepState::UI_Shop> {
public:
    void physicalBackButton() override { goToState(prevState_); }
    void onExit(HoardkeepState next) override;

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;

    HoardkeepState prevState_ = HoardkeepState::Battle;  // where the way back leads
};

}  // namespace Kelmar::inline Hoardkeep
