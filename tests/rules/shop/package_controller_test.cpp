/*
 * Follows a chain of timed offers from one to the next, as the player buys, refuses or ignores
 * them. A small table links each offer to one that follows a purchase and one that follows a
 * refusal. The tests move the clock, visit the tower and look at what is shown; the countdown
 * starts only when a test asks for it, as if the player had looked at the offer. A restart passes
 * the record through a ProfileData in memory, without a disk.
 */
#include "rules/shop/package_controller.h"

#include "rules/flow/game_run.h"
#include "rules/shop/shop_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// Offers of a day each, with a rest of a day. One has been withdrawn, and one sells a dragon that isn't there.
class Offers : public OwnedThings {
protected:
    Offers() {
        GameRun::instance()->serviceMode = ServiceMode::Production;
        load<ProductInfoManager>(R"json([
            {"productId": "starter", "oneTimePurchase": true, "rewards": ["Character(Dragon,ember)"]},
            {"productId": "withdrawn", "oneTimePurchase": true, "rewards": ["Character(Dragon,ember)"]},
            {"productId": "ghost", "oneTimePurchase": true, "rewards": ["Character(Dragon,ghost)"]},
            {"productId": "last", "oneTimePurchase": true, "rewards": ["Character(Dragon,ember)"]}])json");
        load<PackageInfoManager>(R"([
            {"key": "Package_Popup_starter", "purchasedNext": "withdrawn", "rejectedNext": "ghost",
             "productId": "starter", "effectTime": "1d", "coolDown": "1d", "active": true},
            {"key": "withdrawn", "purchasedNext": "last", "rejectedNext": "ghost", "productId": "withdrawn",
             "effectTime": "1d", "coolDown": "1d", "active": false},
            {"key": "ghost", "purchasedNext": "last", "rejectedNext": "last", "productId": "ghost",
             "effectTime": "1d", "coolDown": "1d", "active": true},
            {"key": "last", "purchasedNext": "", "rejectedNext": "Package_Popup_starter", "productId": "last",
             "effectTime": "1d", "coolDown": "1d", "active": true}])");
        // The clock counts as answered before the record is loaded, so these tests begin with a
        // known time.
        SynchronizedTime::synchronize(SynchronizedTime::now());
        offers->loadPackageDataFromLocal({});
    }
    // The clock jumps at once, and the two steps after it let the game act on the new time.
    static void pass(double hours) {
        WallClock::advance(TimeSpan::fromHours(hours));
        steps(2);
    }
    static void buy(const std::string& product) {
        ShopController::instance()->initiatePurchase(ProductInfoManager::instance()->get(product));
    }
    // What is shown on a visit to the tower. An offer that the visit itself makes comes with the next one.
    std::string visit() {
        // Read before the question below, which may itself move on to a new offer. On the visit
        // that makes the offer this is still the old id, hence the empty answer first and the name
        // on the next visit.
        const std::string shown = offers->package->getValue()->currentId;
        return offers->needToDisplayPopup() ? shown : "";
    }
    bool running() const { return offers->package->getValue()->isRunning(); }
    void restart() {
        ProfileData saved;
        offers->savePackageDataToLocal(saved);
        offers->loadPackageDataFromLocal(saved);
    }

    const Ref<PackageController> offers = PackageController::instance();
    const std::string starter = PackageController::STARTER_PACK;
};

}  // namespace

TEST_F(Offers, LeadFromOneToTheNext) {
    EXPECT_EQ(visit(), "");
    pass(0.2);
    restart();
    EXPECT_EQ(visit(), "");  // a quarter of an hour isn't over
    // 0.2 and 0.1 hours make 18 minutes. The 12 minutes before the restart must count, or the wait
    // wouldn't be over yet.
    pass(0.1);
    EXPECT_EQ(visit(), "");
    EXPECT_EQ(visit(), starter);
    EXPECT_EQ(visit(), starter);  // as long as nobody has looked at it
    EXPECT_FALSE(running());
    offers->startCountdown();
    EXPECT_TRUE(running());
    pass(23);
    restart();
    EXPECT_TRUE(running());
    EXPECT_EQ(visit(), "");
    // 24.1 hours after the countdown began, the day of the offer is over and its day of rest
    // begins. After 23 more hours it still rests; the hour after that ends it.
    pass(1.1);
    EXPECT_FALSE(running());
    pass(23);
    EXPECT_EQ(visit(), "");
    pass(1);
    visit();
    EXPECT_EQ(visit(), "ghost");  // since the first one was refused

    offers->startCountdown();
    buy("ghost");
    EXPECT_TRUE(running());  // there is no such dragon
    // Longer than the day of the offer and the day of rest together, 48 hours. The failed purchase
    // counts as a refusal, and that leads to "last" too.
    pass(50);
    visit();
    EXPECT_EQ(visit(), "last");
    offers->startCountdown();
    buy("last");
    EXPECT_FALSE(running());
    pass(25);
    EXPECT_EQ(visit(), "");
    EXPECT_EQ(visit(), "");  // whoever bought the last one is done
}

TEST_F(Offers, PassOverWhatIsBoughtOrWithdrawn) {
    buy("starter");
    offers->needToDisplayPopup();
    pass(0.3);
    visit();
    // The starter is already owned, so its purchasedNext is followed to "withdrawn". That one is
    // inactive and is passed over as if it had been bought: its purchasedNext is "last", while its
    // rejectedNext would have given "ghost".
    EXPECT_EQ(visit(), "last");
    buy("last");
    restart();
    EXPECT_EQ(visit(), "");
    EXPECT_EQ(visit(), "");
}

TEST_F(Offers, ReadWhatAnotherVersionOrAWrongClockHasLeft) {
    const DateTime now = SynchronizedTime::now();
    ProfileData saved;
    // An id that the table lacks counts as no offer at all, even with hasPop set: the first wait
    // begins again and leads to the starter.
    saved.PackageRecord.currentId = "from_another_table";
    saved.PackageRecord.hasPop = true;
    offers->loadPackageDataFromLocal(saved);
    EXPECT_EQ(visit(), "");
    pass(0.3);
    visit();
    EXPECT_EQ(visit(), starter);

    // An end 400 days ahead can't come from an offer or a rest of one day. It must be cut down on
    // loading, with an offer and without one, so that 24.1 hours are enough to reach it.
    saved.PackageRecord.endTime = now + TimeSpan::fromDays(400);
    for (const std::string& id : {starter, std::string()}) {
        saved.PackageRecord.currentId = id;
        offers->loadPackageDataFromLocal(saved);
        EXPECT_FALSE(offers->package->getValue()->isEnded());
        pass(24.1);
        EXPECT_TRUE(offers->package->getValue()->isEnded()) << id;
    }
}
