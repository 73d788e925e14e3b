/*
 * Turns products, subscriptions and daily reward tracks into shop cards and carries a tap through
 * to the purchase. A tap opens one of two popups, and its answer goes to `purchase`, which buys
 * through the `ShopController`. Cards write their texts in `localize`, first from `init` and then
 * at each language change. Daily cards also follow their record, whose state decides between
 * buying, claiming and waiting.
 */
#include "game/shop/shop_product_elements.h"

#include "core/localized_exception.h"
#include "game/goals/daily_reward_ui_panel.h"
#include "game/items/chest_information_popup_ui_panel.h"
#include "game/shell/loading_popup_ui_panel.h"
#include "game/shop/bundle_content_popup_ui_panel.h"
#include "game/shop/confirm_purchase_popup_ui_panel.h"
#include "observable/monitors.h"
#include "online/synchronized_time.h"
#include "rules/flow/receipt_service.h"
#include "rules/flow/shell_service.h"
#include "rules/shop/shop_controller.h"
#include "rules/texts/localization.h"
#include "rules/texts/localization_resolver.h"

namespace Kelmar::inline Hoardkeep {

// A refusal ends as a successful `false`, so it neither starts a purchase nor counts as a failure.
void purchase(const Ref<const ProductInfo>& product, const Ref<Future<bool>>& agreed) {
    const auto bought = agreed->flatmap([product](bool yes) {
        if (!yes) return Future<>::success(false);
        LoadingPopupUIPanel::instance()->inquire("LoadingLabel_Connecting");
        // `andThen` receives failures as well as results, so the loading popup is hidden either
        // way.
        return ShopController::instance()->initiatePurchase(product)->andThen(
            [](const Validation<bool>&) { LoadingPopupUIPanel::instance()->hidePanel(); });
    });
    // Listening to the whole chain also tells failures of the question itself, such as a second
    // request while the confirmation popup is open.
    bought->onFailure(tellFailure);
}

ShopProductElement::ShopProductElement(Ref<const ProductInfo> info) : info_(std::move(info)) {
    setLeftClick([this] { onClickedButton(); });
}

// Kept out of the constructor because `localize` is virtual: called from there it would not reach
// the derived class, whose reward isn't set yet. It has to run once the object is complete.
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
    // The banner of a bundle leads to its contents, that of a single product to the confirmation.
    // A tap on the card itself takes the confirmation in both cases.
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
    // The product fixes only the duration; currency and amount are written whenever `worth_`
    // reports them.
    worth_.follow(reward_->duration, [this](CurrencyType currency, const std::string& amount) {
        write("currencyType", toText(currency));
        write("amount", amount);
    });
}

void ShopInstantCashProductElement::localize() {
    ShopProductElement::localize();
    write("duration", LocalizationResolver::localizeDuration(reward_->duration));
}

// What comes every day

void ShopDailyProductElement::init() {
    // This `init` hides the base one, which isn't virtual, so it must call it to get the language
    // registration and the first `updateContent`.
    ShopProductElement::init();
    countdown_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock3"));
    banner_.setLeftClick([this] { onClickedButton(); });
}

void ShopDailyProductElement::updateContent() {
    // The state is read once, so that text, look and countdown agree with each other.
    const SubscriptionState now = state();
    const bool owned = now != SubscriptionState::NotOwned;
    cost_ = owned ? LocalizationKey(claimText()).localized() : info_ ? info_->costText() : "";
    state_.setCurrentState(now);
    // A card without a product is shown only to an owner: a free track that isn't owned has an
    // empty price and is disabled.
    setEnabled(owned || info_);
    if (now == SubscriptionState::Countdown)
        countdown_.start(SynchronizedTime::endOfDay());
    else
        countdown_.pause();
}

void ShopDailyProductElement::onClickedButton() {
    // Ownership comes first, since an owned card may have no product. Past this line `info_` is
    // needed, which holds because a card with neither is disabled.
    if (state() != SubscriptionState::NotOwned) return open();
    info_->isBundle() ? onClickedBundleButton() : ShopProductElement::onClickedButton();
}

ShopSubscriptionProductElement::ShopSubscriptionProductElement(const Ref<const SubscriptionInfo>& subscription)
    : ShopDailyProductElement(subscription->productInfo(), subscription->productInfo()), type_(subscription->type) {
    subscriptionReg_ =
        Observable::monitor(*ShopController::instance()->subscriptionMap, type_, [this] { updateContent(); });
}

SubscriptionState ShopSubscriptionProductElement::state() const {
    const auto* subscription = ShopController::instance()->subscriptionMap->tryGetValue(type_);
    // A missing record and one that has run out count alike, so the card offers the product for
    // sale again.
    if (!subscription || !(*subscription)->isActive()) return SubscriptionState::NotOwned;
    return (*subscription)->collectedToday() ? SubscriptionState::Countdown : SubscriptionState::Ready;
}

void ShopSubscriptionProductElement::open() {
    // Today's delivery has been taken, so a tap does nothing until the state changes.
    if (state() == SubscriptionState::Countdown) return;
    // The receipts are shown only when `tellFailure` returns false for the collection.
    if (!tellFailure(ShopController::instance()->collectSubscription(type_))) Service<IReceipts>::get().showQueue();
}

// A free track passes no product, so `info_` is null and `productId()` must not be called on it.
// The banner is therefore made from the track.
ShopDailyRewardProductElement::ShopDailyRewardProductElement(const Ref<const DailyRewardInfo>& track)
    : ShopDailyProductElement(
          track->free() ? Ref<const ProductInfo>() : ProductInfoManager::instance()->get(track->productId), *track),
      type_(track->type) {
    // Opens the calendar whether or not it is owned, while a tap on the card does so only for an
    // owner.
    infoButton_.setLeftClick([this] { open(); });
    recordReg_ = Observable::monitor(*DailyRewardController::instance()->dailyRewardRecordMap, type_,
                                     [this] { updateContent(); });
}

SubscriptionState ShopDailyRewardProductElement::state() const {
    const auto* record = DailyRewardController::instance()->dailyRewardRecordMap->tryGetValue(type_);
    // An expired record is treated like none, even if it still has something to claim.
    if (!record || (*record)->expired()) return SubscriptionState::NotOwned;
    return (*record)->canClaim() ? SubscriptionState::Ready : SubscriptionState::Countdown;
}

void ShopDailyRewardProductElement::open() {
    DevStateMachine::instance()->goToStateIfNotCurrentState(HoardkeepState::UI_DailyReward,
                                                            make<DailyRewardStateParam>(type_));
}

}  // namespace Kelmar::inline Hoardkeep
