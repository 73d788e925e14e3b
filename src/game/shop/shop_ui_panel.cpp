/*
 * Builds the sections of the shop once and afterwards only switches rows and sections on and off.
 * `updateProducts` asks `isOnSale` for each row of three sections and runs again whenever one of
 * the watched sources changes. `ShopState` opens the panel, at a given scroll position if its
 * parameter has one, and remembers where to go back to.
 */
#include "game/shop/shop_ui_panel.h"

#include "game/flow/shop_state_param.h"
#include "game/shell/audio_controller.h"
#include "game/shell/confirmation_popup_ui_panel.h"
#include "observable/monitors.h"
#include "online/ad_service.h"
#include "rules/items/accessories_controller.h"
#include "rules/items/gallery_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/tower/statistic_controller.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// `Row` must be constructible from a product. A category without products gives an empty section.
template <class Row>
void fill(UISequence<Row>& section, ProductCategory category) {
    std::vector<Ref<Row>> rows;
    for (const auto& product : ProductInfoManager::instance()->ofCategory(category)) rows.push_back(make<Row>(product));
    section.setSequence(rows);
}

// Decides about the souls section as a whole and about one single product.
bool secondTierOpen() { return GalleryController::instance()->unlockedAwakenVar->getValue() > Awaken::Awaken0; }

// Some products come only when there is a use for them, and leave when there is none any more.
bool isOnSale(const std::string& productId) {
    // A bought product is out whatever else holds, and so is a useless one; the conditions by name
    // can only hold back what has passed both.
    if (ShopController::instance()->productBoughtMap->containsKey(productId)) return false;
    if (!ProductInfoManager::instance()->get(productId)->isUseful()) return false;
    if (productId == "Awakening_Ingredient_Reduction") return secondTierOpen();
    if (productId == "BountyTicket_Expansion")
        return StatisticController::instance()->getStatistic<bool>(StatisticController::BOUNTY_MISSION_UNLOCKED);
    return true;
}

}  // namespace

ShopUIPanel::ShopUIPanel() {
    topBar_.attach(currencies_);
    topBar_.attach(cancelButton_);
    // The top bar stays off until the panel's own show tween has finished, and then plays its
    // tween. The callback also gets the ids of other tweens, which must not bring the bar up.
    topBar_.setEnabled(false);
    currencies_.setSequence(std::vector{make<CurrencyItemElement>(CurrencyType::HardCurrency, false)});
    cancelButton_.setLeftClick([] { ShopState::instance()->physicalBackButton(); });
    tween.setTweenFinishCallback([this](const std::string& id) {
        if (id != SHOW_PANEL_TWEEN) return;
        topBar_.setEnabled(true);
        topBar_.startTween(SHOW_PANEL_TWEEN);
    });

    fill(bundleList_, ProductCategory::Bundles);
    fill(addonList_, ProductCategory::Addon);
    fill(dragonSoulList_, ProductCategory::DragonSoul);
    fill(hardcurrencyList_, ProductCategory::HardCurrency);
    fill(boostList_, ProductCategory::Boost);
    fill(instantCashList_, ProductCategory::InstantCash);
    fill(chestList_, ProductCategory::Chest);
    std::vector<Pair<std::string, Ref<ShopSubscriptionProductElement>>> deliveries;
    // Deliveries go into a map under the text of their type, unlike the other sections, which are
    // plain sequences.
    for (const auto& subscription : SubscriptionInfoManager::instance()->allValues())
        deliveries.push_back({toText(subscription->type), make<ShopSubscriptionProductElement>(subscription)});
    deliveryUIMap_.setMap(deliveries);
    std::vector<Ref<ShopDailyRewardProductElement>> dailyRewards;
    for (const auto& track : DailyRewardInfoManager::instance()->allValues())
        dailyRewards.push_back(make<ShopDailyRewardProductElement>(track));
    dailyRewardList_.setSequence(dailyRewards);
    offerwall_.setLeftClick([] { onClickedOfferwall(); });

    const auto& shop = *ShopController::instance();
    purchasedReg_ = ShopController::instance()->onPurchased().register_(
        [](const auto&) { AudioController::instance()->playOneShot("event:/Game/Purchase"); });
    // These registrations keep the rows in step with what `isOnSale` depends on. Each one runs the
    // full update, so their order doesn't matter. A new condition there needs a source watched
    // here, or its row keeps its old state until something else changes.
    boughtReg_ = Observable::onAnyChange(*shop.productBoughtMap, [this] { updateProducts(); });
    awakenReg_ =
        GalleryController::instance()->unlockedAwakenVar->explicitHandle([this](const Awaken&) { updateProducts(); });
    bountyReg_ =
        Observable::monitor(*StatisticController::instance()->statistics,
                            std::string(StatisticController::BOUNTY_MISSION_UNLOCKED), [this] { updateProducts(); });
    accessoriesReg_ =
        Observable::onAnyChange(*AccessoriesController::instance()->accessoriesMap, [this] { updateProducts(); });
    // The first pass; until here no row has been tested.
    updateProducts();
}

// A section without anything to sell isn't there.
void ShopUIPanel::updateProducts() {
    const auto update = [](auto& section) {
        // With three rows of which one is on sale, `any` ends true and the section stays with that
        // row. With none on sale, or no rows at all, it is disabled.
        bool any = false;
        section.forEach([&any](const auto& row) {
            const bool onSale = isOnSale(row->productId());
            row->setEnabled(onSale);
            any |= onSale;
        });
        section.setEnabled(any);
    };
    update(bundleList_);
    update(addonList_);
    update(chestList_);
    // Souls are not tested one by one: the section comes and goes as a whole. Hard currency,
    // boosts and instant cash aren't touched here.
    dragonSoulList_.setEnabled(secondTierOpen());
}

void ShopUIPanel::showPanel(float yPos) {
    showPanel();
    // The list has its length once it was drawn.
    SchedulerFactory::getScheduler()->addFrameTimeSchedule(0.07f,
                                                           [this, yPos] { scrollView_.setVerticalPosition(yPos); });
}

void ShopUIPanel::hidePanel() {
    // Switched off with the panel, so that the next opening again starts without the bar until the
    // show tween ends.
    topBar_.setEnabled(false);
    AnimatedUIPanelElement::hidePanel();
}

void ShopUIPanel::onClickedOfferwall() {
    Service<IAdService>::get().showOfferwall("Shop Offerwall")->onFailure([](const Exception& error) {
        ConfirmationPopupUIPanel::instance()->inquireException(error);
    });
}

void ShopState::showPanel(const Ref<StateParam>& param, HoardkeepState prevState) {
    using enum HoardkeepState;
    // Only these four screens are returned to. Coming from `UI_Chest` keeps `UI_Chest`, while any
    // other state leads back to `Battle`.
    const bool returns =
        prevState == UI_Gacha || prevState == UI_WorldMap || prevState == UI_Treehouse || prevState == UI_Chest;
    prevState_ = returns ? prevState : Battle;
    // Without a `ShopStateParam` the panel opens with no scroll position set.
    if (const auto place = as<const ShopStateParam>(param))
        ShopUIPanel::instance()->showPanel(place->yPos);
    else
        ShopUIPanel::instance()->showPanel();
}

void ShopState::onExit(HoardkeepState next) {
    UIController::instance()->forceCleanUpPopups();
    // The soul notifier is switched off on leaving, not on entering, so it can still be seen
    // during the visit.
    NotifyController::instance()->deactivateNotifier(NotifyController::SHOP_SOUL);
    UIPanelGameState::onExit(next);
}

}  // namespace Kelmar::inline Hoardkeep
