// What the player buys is paid and there, or neither.

#include "rules/shop/shop_controller.h"

#include <sys/wait.h>

#include "core/localized_exception.h"
#include "engine/files.h"
#include "rules/config_data_loader.h"
#include "rules/money/boosts.h"
#include "rules/save/save_load_handler.h"
#include "tests/rules/items/owned_things.h"
#include "tests/rules/save/file_faults.h"

using namespace Kelmar;

namespace {

constexpr auto parcel = SubscriptionType::StandardDailyDelivery;

const ShopController& shop() { return *ShopController::instance(); }

// A player with 100 gems in a shop whose goods arrive as often as not.
class ShopBeforeAnAnswer : public OwnedThings, public testing::WithParamInterface<double> {
protected:
    // Leaves the clock without an answer from a server, which Shop adds for the tests that need a
    // known time. The ghost is a dragon that no table holds, so whatever sells it can't be
    // delivered in full. An empty cost means that the product is free.
    ShopBeforeAnAnswer() {
        load<ProductInfoManager>(R"json([
            {"productId": "boost", "cost": "Currency(HardCurrency,40)", "rewards": ["Boost(2,1h,1)"]},
            {"productId": "ghost", "cost": "Currency(HardCurrency,40)", "oneTimePurchase": true,
             "rewards": ["Character(Dragon,ghost)"]},
            {"productId": "ghosts_nest", "cost": "Currency(HardCurrency,40)", "oneTimePurchase": true,
             "rewards": ["Character(Dragon,ghost)", "Character(Dragon,ember)", "Character(Dragon,ghost)"]},
            {"productId": "ghosts_gift", "cost": "", "oneTimePurchase": true, "rewards": ["Character(Dragon,ghost)"]},
            {"productId": "gift", "cost": "", "oneTimePurchase": true, "rewards": ["Character(Dragon,ember)"]},
            {"productId": "house", "cost": "Currency(HardCurrency,400)", "rewards": ["Character(Dragon,ember)"]},
            {"productId": "Double_Forever_Income", "cost": "Currency(HardCurrency,40)", "oneTimePurchase": true,
             "rewards": ["NonConsumable(Double_Forever_Income)"]},
            {"productId": "parcel", "cost": "Currency(HardCurrency,10)",
             "rewards": ["Subscription(StandardDailyDelivery,3)"]}])json");
        load<SubscriptionInfoManager>(R"json([
            {"type": "StandardDailyDelivery", "productId": "parcel", "rewards": ["Currency(GachaTicket,1)"]}])json");
        ShopController::instance()->loadPurchaseDataFromLocal({});
        purse->addMoney(CurrencyType::HardCurrency, 100);
    }
    // The error that the player sees, or "".
    static std::string buy(const std::string& productId) {
        // The result is read at once, without letting the engine run, so this suits only purchases
        // that end within the call.
        const auto bought =
            ShopController::instance()->initiatePurchase(ProductInfoManager::instance()->get(productId));
        return bought->isFailure() ? bought->exception().message() : "";
    }
    static std::string claim() {
        const auto claimed = ShopController::instance()->collectSubscription(parcel);
        return claimed.hasException() ? claimed.exception().message() : "";
    }
    // Passes through the text of a save, so that only what is really written comes back.
    static ProfileData decoded(const ProfileData& saved) {
        return SaveLoadHandler::decodeSaveData(SaveLoadHandler::encodeSaveData(saved));
    }
    static void pass(double hours) {
        WallClock::advance(TimeSpan::fromHours(hours));
        steps(2);
    }
};

class Shop : public ShopBeforeAnAnswer {
protected:
    Shop() { SynchronizedTime::synchronize(SynchronizedTime::now()); }
};

}  // namespace

TEST_F(Shop, TakesThePriceForWhatArrivesOnly) {
    // Each row starts from 100 gems. A boost leaves 60. The lone ghost doesn't arrive, so its 40
    // come back. The nest brings one dragon of three: it is paid and counted as bought, though the
    // player sees an error. The house costs 400 and is refused outright.
    const struct {
        const char* product;
        bool fails;
        int gems, count, dragons;
    } cases[] = {
        {"boost", false, 60, 0, 0},       {"ghost", true, 100, 0, 0}, {"ghosts_nest", true, 60, 1, 1},
        {"ghosts_gift", true, 100, 0, 0}, {"gift", false, 100, 1, 1}, {"house", true, 100, 0, 0},
    };
    for (const auto& [product, fails, gems, count, dragons] : cases) {
        // Every product meets a new player. Without this the 40 gems for the boost would be
        // missing in the next row, and the gift's dragon would already be there.
        start({});
        ShopController::instance()->loadPurchaseDataFromLocal({});
        purse->addMoney(CurrencyType::HardCurrency, 100);
        int receipts = 0;
        const auto receipt = ShopController::instance()->onPurchased().register_([&](const auto&) { ++receipts; });
        EXPECT_EQ(!buy(product).empty(), fails) << product;
        EXPECT_EQ(balance(CurrencyType::HardCurrency), gems) << product;
        EXPECT_EQ(shop().getProductPurchasedCount(product), count) << product;
        EXPECT_EQ(shop().productBoughtMap->containsKey(product), count > 0) << product;
        EXPECT_EQ(inventory->dragonMap->count(), dragons) << product;
        // A success gives exactly one receipt and a failure none. The nest gives none either,
        // although its price was taken.
        EXPECT_EQ(receipts, !fails) << product;
    }
}

TEST_F(Shop, SellsForeverOnce) {
    EXPECT_EQ(buy("Double_Forever_Income"), "");
    EXPECT_EQ(Boosts::instance()->getCurrentMultiplier(), 2);
    EXPECT_EQ(buy("Double_Forever_Income"), "Exception_Purchasing_InvalidRewards");
    // Only the first purchase was paid, 100 - 40. The second one was refused without touching the
    // gems.
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 60);
    ProfileData saved;
    shop().savePurchaseDataToLocal(saved);
    // The multiplier follows the record of purchases: it falls back to 1 when that is cleared and
    // returns to 2 when it is loaded, with no new purchase.
    ShopController::instance()->clearPurchaseRecord();
    EXPECT_EQ(Boosts::instance()->getCurrentMultiplier(), 1);
    ShopController::instance()->loadPurchaseDataFromLocal(saved);
    EXPECT_EQ(Boosts::instance()->getCurrentMultiplier(), 2);
    EXPECT_EQ(buy("Double_Forever_Income"), "Exception_Purchasing_InvalidRewards");
}

TEST_F(Shop, DeliversAsLongAsItWasPaid) {
    EXPECT_EQ(claim(), "Exception_ClaimReward_ProductNotOwned");
    EXPECT_EQ(buy("parcel"), "");
    EXPECT_EQ(buy("parcel"), "Exception_Purchasing_InvalidRewards");
    EXPECT_EQ(claim(), "");
    EXPECT_EQ(claim(), "Exception_ClaimReward_ProductNotReady");
    // The next parcel is ready after 12.5 hours, so a claim doesn't need 24 hours since the one
    // before.
    pass(12.5);
    EXPECT_EQ(claim(), "");
    // 12.5 + 59 = 71.5 hours, just within the 72 that three days have. The hour after that brings
    // it to 72.5, and the subscription is gone.
    pass(59);
    EXPECT_EQ(claim(), "");  // on the last day
    EXPECT_EQ(shop().subscriptionMap->count(), 1);
    pass(1);
    EXPECT_EQ(shop().subscriptionMap->count(), 0);
    EXPECT_EQ(claim(), "Exception_ClaimReward_ProductNotOwned");
    // One ticket for each of the three claims. The claim after 59 hours gave just one as well, so
    // days that are missed aren't made up for.
    EXPECT_EQ(balance(CurrencyType::GachaTicket), 3);
    EXPECT_EQ(buy("parcel"), "");
}

// The device's clock may have shown anything while nobody could correct it: here when the player bought and claimed,
// and now, when the game begins.
TEST_P(ShopBeforeAnAnswer, LosesNoPaidDayToAWrongClock) {
    const DateTime now = SynchronizedTime::now();
    const auto record = std::make_shared<SubscriptionRecord>();
    record->durationDay = 3;
    // The parameter is how many days ahead of the true time the device's clock was: right, 40 days
    // ahead or a day behind.
    record->lastCollected = now + TimeSpan::fromDays(GetParam());
    record->_startTime.load(record->lastCollected);
    ProfileData saved;
    saved.Subscription = {record};
    // The clock now runs 100 days ahead and has no answer yet. Judged by it, three days that began
    // today would be long over, so the load must not end the subscription before the time is
    // known.
    WallClock::move(TimeSpan::fromDays(100));
    SynchronizedTime::setInitialized(false);
    ShopController::instance()->loadPurchaseDataFromLocal(saved);
    SynchronizedTime::setInitialized(true);  // nobody has answered
    EXPECT_EQ(shop().subscriptionMap->count(), 1);
    // Although its days can't be counted yet, it is owned, and the player must not pay for it
    // twice.
    EXPECT_EQ(buy("parcel"), "Exception_Purchasing_InvalidRewards");
    SynchronizedTime::synchronize(now);
    EXPECT_TRUE(shop().isSubscribing(parcel));
    // Only the claim of a day ago lets another one through. One of today, or of a date that is
    // still to come, counts as today's.
    EXPECT_EQ(claim(), GetParam() < 0 ? "" : "Exception_ClaimReward_ProductNotReady");
    // The date 40 days ahead must have been brought back to the true time, or no claim would
    // succeed for weeks. After 24 + 72 hours the three days are over in all three cases;
    // uncorrected, they would have lasted until day 43.
    pass(24);
    EXPECT_EQ(claim(), "");
    pass(72);
    EXPECT_FALSE(shop().isSubscribing(parcel));
}
INSTANTIATE_TEST_SUITE_P(DaysAhead, ShopBeforeAnAnswer, testing::Values(0, 40, -1));

// Nobody knows when they were bought, or how long the game was closed: the clock may have been years behind, and put
// right by hand since.
TEST_F(Shop, OfDaysThatWerePaidOfflineOnlyThoseCountThatWerePlayed) {
    const DateTime now = SynchronizedTime::now();
    // Puts the clock 100 days back. Taking the answer away and then only marking the clock as set
    // leaves the purchase below with a time that nobody has confirmed.
    SynchronizedTime::synchronize(now - TimeSpan::fromDays(100));
    SynchronizedTime::setInitialized(false);
    SynchronizedTime::setInitialized(true);  // nobody has answered
    EXPECT_EQ(buy("parcel"), "");
    EXPECT_EQ(claim(), "");
    pass(24);
    ProfileData saved;
    // 24 hours have been played since the purchase. The 240 that follow stand for the time in
    // which the game is closed, and the load below replaces what they did to the running game.
    saved.TimeStamp = SynchronizedTime::now();
    shop().savePurchaseDataToLocal(saved);
    pass(240);
    ShopController::instance()->loadPurchaseDataFromLocal(decoded(saved));
    // The right time lies months after the recorded one. Neither this leap nor the closed days may
    // use up the subscription.
    SynchronizedTime::synchronize(now);
    // 24 + 47 = 71 played hours, still within the 72 that were paid. With the 2 hours below it is
    // 73, and the subscription has ended.
    pass(47);
    EXPECT_EQ(claim(), "");
    SynchronizedTime::synchronize(SynchronizedTime::now());  // which starts nothing anew
    pass(2);
    EXPECT_EQ(claim(), "Exception_ClaimReward_ProductNotOwned");
}

namespace {

// A player with 500 gems who buys something in the game's own shop, and whose progress lies on a disk.
class PurchaseOnDisk : public RunningEngine {
protected:
    struct Sale {
        const char* product;
        int price;
    };
    // The prices have to agree with the game's own tables, as owned() works out the gems from
    // them. The free one shows that a purchase survives even where no gems change.
    static constexpr Sale sales[] = {{"Nursery_Nest", 300}, {"Picnic_Basket", 0}};

    PurchaseOnDisk() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        const auto tables = make<DiskStorage>(engine::Paths::streaming() + "/ConfigData");
        const auto loading = ConfigDataLoader::instance()->load(tables);
        engine::Engine::runUntil([&] { return loading->isCompleted(); });
        // The time has to be known and a game loaded before save() is called, or nothing would be
        // written and before_ would hold no game.
        SynchronizedTime::synchronize(DateTime::of(2024, 5, 1, 12));
        SaveLoadHandler::loadFromLocalData();
        UserProfileController::instance()->addMoney(CurrencyType::HardCurrency, 500);
        save();
        before_ = engine::Files::read(file_);
    }
    // Puts both the disk and the running game back to the 500 gems, so that no round sees the
    // purchase of the one before.
    void begin() const {
        engine::Files::writeSynced(file_, before_);
        SaveLoadHandler::loadFromLocalData();
    }
    static void save() {
        SaveLoadHandler::requestSaveGame(false);
        // Waits for the write, so that every call it makes falls between the setting of a fault
        // and its end.
        SaveLoadHandler::finishWriting();
    }
    static void buy(const Sale& sale) {
        ShopController::instance()->initiatePurchase(ProductInfoManager::instance()->get(sale.product));
        save();
    }
    // Whether the player owns it at the next start. He has paid for it then, and for nothing else.
    static bool owned(const Sale& sale) {
        // The load replaces the running game, so the answer comes from the disk alone. It also
        // means that a round can't go on with what it had in memory.
        SaveLoadHandler::loadFromLocalData();
        const auto& purse = *UserProfileController::instance()->currencyMap;
        const bool owned = shop().getProductPurchasedCount(sale.product) > 0;
        // Goods and price must be saved together: for the nest that is 200 gems if it is owned and
        // 500 if not. The tickets come with either product, and there were none before.
        EXPECT_EQ(purse.at(CurrencyType::HardCurrency), 500 - (owned ? sale.price : 0));
        EXPECT_EQ(purse.at(CurrencyType::GachaTicket) > 0, owned);
        return owned;
    }

private:
    const std::string file_ = engine::Paths::data() + "/data";
    std::string before_;
};

}  // namespace

TEST_F(PurchaseOnDisk, SurvivesTheEndOfTheProgramAtEveryStep) {
    for (const Sale& sale : sales) {
        int timesOwned = 0;
        // The child dies one call later in each round, until one gets through and exits with 0.
        for (int call = 1, status = FileFaults::killed; status == FileFaults::killed; ++call) {
            begin();
            const pid_t program = fork();
            if (program == 0) {
                // Counting begins with the purchase, so a write that the purchase itself makes is
                // hit as well as the save after it.
                FileFaults::kill(call);
                buy(sale);
                _exit(0);
            }
            waitpid(program, &status, 0);
            status = WEXITSTATUS(status);
            const bool bought = owned(sale);
            // Only a killed child may leave the product unbought. In the round that ends the loop
            // it must be there.
            EXPECT_TRUE(bought || status == FileFaults::killed) << call;
            timesOwned += bought;
        }
        EXPECT_GT(timesOwned, 0);
    }
}

TEST_F(PurchaseOnDisk, SurvivesADiskThatIsFullFromAnyStepOn) {
    for (const Sale& sale : sales) {
        int timesLost = 0;
        // `calls` starts equal to `call` to let the first round in. The loop ends when a purchase
        // and its save make fewer calls than `call`, so that the fault wasn't met.
        for (int call = 1, calls = call; calls >= call; ++call) {
            for (const bool playsOn : {false, true}) {
                begin();
                FileFaults::fail(call, ENOSPC, true);
                buy(sale);
                calls = FileFaults::stop();
                // In the running game the purchase stands, even if none of it could be written.
                EXPECT_EQ(shop().getProductPurchasedCount(sale.product), 1);
                // The disk works again by now, so one more save must bring the purchase to it. A
                // player who leaves without one may lose it, but then has the price back too.
                if (playsOn) save();
                const bool bought = owned(sale);
                EXPECT_TRUE(bought || !playsOn) << call;
                timesLost += !bought;
            }
        }
        // At least one round must have lost the purchase, or the full disk never made a
        // difference.
        EXPECT_GT(timesLost, 0);
    }
}
