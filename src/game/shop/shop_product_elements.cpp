#include "game/shop/shop_product_elements.h"

#include "core/localized_exception.h"
#include "game/items/chest_information_popup_ui_panel.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "game/shop/bundle_content_popup_ui_panel.h"
#include "game/shop/confirm_purchase_popup_ui_panel.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/receipt_service.h"
#include "rules/shop/shop_controller.h"
#include "rules/texts/localization.h"
#include "rules/texts/localization_resolver.h"

namespace Kelmar::inline Hoardkeep {

void purchase(const Ref<const ProductInfo>& product, const Ref<Future<bool>>& agreed) {
    const auto bought = agreed->flatmap([product](bool yes) {
        if (!yes) return Future<>::success(false);
        LoadingPopupUIPanel::instance()->inquire("LoadingLabel_Connecting");
        return ShopController::instance()->initiatePurchase(product)->andThen(
            [](const Validation<bool>&) { LoadingPopupUIPanel::instance()->hidePanel(); });
    });
    bought->onFailure([](const Exception& error) { ConfirmationPopupUIPanel::instance()->inquireException(error); });
}

ShopProductElement::ShopProductElement(Ref<const ProductInfo> info) : info_(std::move(info)) {
    setLeftClick([this] { onClickedButton(); });
}

void ShopProductElement::init() {
    languageReg_ = LocalizationController::instance()->OnLanguageChanged.register_([this] { localize(); });
    localize();
}

void ShopProductElement::localize() { cost_ = info_->costText(); }

void ShopProductElement::onClickedButton() { purchase(info_, ConfirmPurchasePopupUIPanel::instance()->inquire(info_)); }
void ShopProductElement::onClickedBundleButton() {
    purchase(info_, BundleContentPopupUIPanel::instance()->inquire(info_));
}

ShopBundleProductElement::ShopBundleProductElement(const Ref<const ProductInfo>& info)
    : ShopProductElement(info), banner_(*this, "banner", info) {
    banner_.setLeftClick([this] { info_->isBundle() ? onClickedBundleButton() : onClickedButton(); });
}

ShopHardCurrencyProductElement::ShopHardCurrencyProductElement(const Ref<const ProductInfo>& info)
    : ShopItemProductElement(info) {
    write("amount", toText(reward_->amount));
}

void ShopBoostProductElement::localize() {
    ShopProductElement::localize();
    write("content", LocalizationResolver::localizeDuration(reward_->duration));
}

ShopChestProductElement::ShopChestProductElement(const Ref<const ProductInfo>& info) : ShopItemProductElement(info) {
    infoButton_.setLeftClick([this] { ChestInformationPopupUIPanel::instance()->inquire(reward_->tier); });
}

void ShopChestProductElement::localize() {
    ShopProductElement::localize();
    write("content", reward_->localizedTitle());
}

ShopInstantCashProductElement::ShopInstantCashProductElement(const Ref<const ProductInfo>& info)
    : ShopItemProductElement(info) {
    worth_.follow(reward_->duration, [this](CurrencyType currency, const std::string& amount) {
        write("currencyType", toText(currency));
        write("amount", amount);
    });
}

void ShopInstantCashProductElement::localize() {
    ShopProductElement::localize();
    write("duration", LocalizationResolver::localizeDuration(reward_->duration));
}

// Deliveries

ShopSubscriptionProductElement::ShopSubscriptionProductElement(const Ref<const SubscriptionInfo>& subscription)
    : ShopProductElement(subscription->productInfo()), type_(subscription->type), banner_(*this, "banner", info_) {
    banner_.setLeftClick([this] { onClickedButton(); });
    countdown_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock3"));
    subscriptionReg_ =
        Observable::monitor(*ShopController::instance()->subscriptionMap, type_, [this] { updateContent(); });
    dayReg_ = SynchronizedTime::registerOnDay([this] { updateContent(); });
}

void ShopSubscriptionProductElement::updateContent() {
    const auto* subscription = ShopController::instance()->subscriptionMap->tryGetValue(type_);
    const bool owned = subscription && (*subscription)->isActive();
    const auto state = !owned                              ? SubscriptionState::NotOwned
                       : (*subscription)->collectedToday() ? SubscriptionState::Countdown
                                                           : SubscriptionState::Ready;
    cost_ = owned ? LocalizationKey("General_Button_Claim").localized() : info_->costText();
    state_.setCurrentState(state);
    if (state == SubscriptionState::Countdown)
        countdown_.start(SynchronizedTime::endOfDay());
    else
        countdown_.pause();
}

void ShopSubscriptionProductElement::onClickedButton() {
    if (state_.currentState() == SubscriptionState::Countdown) return;
    if (state_.currentState() == SubscriptionState::NotOwned)
        return info_->isBundle() ? onClickedBundleButton() : ShopProductElement::onClickedButton();
    const auto collected = ShopController::instance()->collectSubscription(type_);
    if (collected.hasException())
        ConfirmationPopupUIPanel::instance()->inquireException(collected.exception());
    else
        Service<IReceipts>::get().showQueue();
}

}  // namespace Kelmar::inline Hoardkeep
