// The shop and what it asks, as a player meets them.

#include "core/localized_exception.h"
#include "game/shop/bundle_content_popup_ui_panel.h"
#include "game/shop/confirm_purchase_popup_ui_panel.h"
#include "game/shop/package_popup_ui_panel.h"
#include "game/shop/shop_product_elements.h"
#include "rules/shop/package_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/texts/localization.h"
#include "tests/rules/items/owned_things.h"
#include "ui/ui_controller.h"

using namespace Kelmar;

namespace {

// Each test starts with the shop's tables loaded, the synchronized clock set and 1000 hard
// currency in the purse. Buttons are worked through the callbacks in their models, so no widget
// has to be drawn or hit.
class ShopScreen : public OwnedThings {
protected:
    ShopScreen() {
        loadGamesOwn<ProductInfoManager, SubscriptionInfoManager, PackageInfoManager, LocalizationInfoManager>();
        SynchronizedTime::synchronize(SynchronizedTime::now());
        purse->addMoney(CurrencyType::HardCurrency, 1000);
    }
    static Ref<const ProductInfo> product(const std::string& id) { return ProductInfoManager::instance()->get(id); }
    static void tap(const ButtonElement& button) {
        button.map()->at(BinderProperty::leftClickCBProperty).get<OnElementCallback>()({}, {});
    }
    static bool back() { return UIController::instance()->back(); }

    ConfirmPurchasePopupUIPanel& purchasePopup = *ConfirmPurchasePopupUIPanel::instance();
    BundleContentPopupUIPanel& contentPopup = *BundleContentPopupUIPanel::instance();
};

}  // namespace

TEST_F(ShopScreen, AsksOneQuestionAtATime) {
    // The first question stays open on purpose. The second one fails at once with an exception and
    // leaves the first waiting.
    const auto first = purchasePopup.inquire(product("Boost_x2"));
    const auto second = purchasePopup.inquire(product("Boost_x5"));
    EXPECT_EQ(second->exception().as<LocalizedException>()->localizationKey.key,
              "Exception_Purchasing_DuplicatedPurchaseRequest");
    EXPECT_FALSE(first->isCompleted());
    // Going back answers the open question with false. Only then is the popup free for the third
    // one.
    back();
    EXPECT_FALSE(first->value());
    const auto third = purchasePopup.inquire(product("Boost_x5"));
    tap(purchasePopup.confirmButton);
    EXPECT_TRUE(third->value());

    EXPECT_TRUE(contentPopup.inquire(product("Boost_x2"))->value());  // there is nothing more to see
    EXPECT_FALSE(contentPopup.enabled());
    // This popup treats a second question differently from the purchase popup: the newer one takes
    // over, and the older one is answered with false.
    const auto basket = contentPopup.inquire(product("Picnic_Basket")),
               nest = contentPopup.inquire(product("Nursery_Nest"));
    EXPECT_FALSE(basket->value());
    EXPECT_EQ(contentPopup.read<std::string>("title"), "Nursery Nest");
    // A forced clean-up has to answer the question as well, or whoever waits for it would wait for
    // ever.
    UIController::instance()->forceCleanUpPopups();
    EXPECT_FALSE(nest->value());
}

TEST_F(ShopScreen, NamesEveryAmountInFull) {
    const auto sale = std::make_shared<ProductInfo>();
    sale->rewards = {"Currency(HardCurrency,1500000)"};
    purchasePopup.inquire(sale);
    EXPECT_EQ(purchasePopup.read<std::string>("itemController.amount"), "x1500000");
    EXPECT_EQ(purchasePopup.read<std::string>("cost"), "Free");
    // The same product object is changed in place. Hard currency keeps all its digits, Soft0 is
    // shortened from 1500000 to 1.50m, and the boost shows its last argument, 3.
    sale->rewards = {"Currency(HardCurrency,1500000)", "Currency(Soft0,1500000)", "Boost(2,1h,3)"};
    contentPopup.inquire(sale);
    std::string counts;
    for (const auto& row : *contentPopup.read<Ref<RowList>>("list"))
        counts += row->at("count").get<std::string>() + " ";
    EXPECT_EQ(counts, "x1500000 x1.50m x3 ");
}

// The shop stays open from noon until the subscription has ended.
TEST_F(ShopScreen, DeliversWhileItIsOpen) {
    const auto parcel = make<ShopSubscriptionProductElement>(
        SubscriptionInfoManager::instance()->get(SubscriptionType::StandardDailyDelivery));
    const auto state = [&] { return parcel->read<std::string>("state"); };
    EXPECT_EQ(state(), "NotOwned");
    // One button does both jobs: while nothing is owned a tap asks for the purchase, and once a
    // delivery is ready a tap collects it.
    tap(*parcel);
    tap(purchasePopup.confirmButton);
    // Seven rounds of 24 hours use up the subscription. Each round collects one ticket, which
    // makes 7 at the end, when the state falls back to NotOwned.
    for (int day = 0; day < 7; ++day) {
        EXPECT_EQ(state(), "Ready") << day;
        tap(*parcel);
        EXPECT_EQ(state(), "Countdown") << day;
        WallClock::advance(TimeSpan::fromHours(24));
        steps(2);
    }
    EXPECT_EQ(state(), "NotOwned");
    EXPECT_EQ(balance(CurrencyType::GachaTicket), 7);
}

TEST_F(ShopScreen, AnOfferRunsHoweverItIsClosed) {
    auto& offers = *PackageController::instance();
    auto& popup = *PackagePopupUIPanel::instance();
    ProfileData saved;
    saved.PackageRecord.currentId = PackageController::STARTER_PACK;
    for (const bool byBackKey : {false, true}) {
        // Loading the record again gives an offer that isn't running yet, so the second way of
        // closing doesn't profit from the first.
        offers.loadPackageDataFromLocal(saved);
        popup.showPanel();
        EXPECT_FALSE(offers.package->getValue()->isRunning());
        // Both branches of the conditional must have the same type, so the bool of back() is cast
        // away.
        byBackKey ? static_cast<void>(back()) : UIController::instance()->forceCleanUpPopups();
        EXPECT_TRUE(offers.package->getValue()->isRunning());
        EXPECT_FALSE(popup.enabled());
    }
    popup.showPanel();  // by its button
    // Starting a purchase leaves the popup open. What closes it is the end of the 24 hours.
    ShopController::instance()->initiatePurchase(product("Offer_Wardrobe"));
    EXPECT_TRUE(popup.enabled());
    WallClock::advance(TimeSpan::fromHours(24));
    steps(2);
    EXPECT_FALSE(popup.enabled());
}
