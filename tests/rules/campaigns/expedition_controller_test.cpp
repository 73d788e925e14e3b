/*
 * Plays expeditions from the offer to the payment with a clock that the tests move by hand. Offers
 * lie in expeditionRecordsSeq; starting one makes it the active expedition, and redeeming pays its
 * rewards and draws new offers. The end is noticed while the game takes a step, so the tests call
 * steps after moving the clock and before looking at the state. Saves pass through a ProfileData,
 * which lets the tests restart the game or hand it records of their own.
 */
#include "rules/campaigns/expedition_controller.h"

#include "online/ad_service.h"
#include "rules/save/save_steps.h"
#include "rules/shop/shop_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// Answers at once with a finished future. A test changes watched to decide whether the player saw
// the advertisement to its end.
struct Advertisements : IAdService {
    Ref<Future<bool>> showRewardedAd(const std::string&) override { return Future<>::success(watched); }
    bool watched = true;
};

// Every route takes an hour, give or take ten minutes, and leads to two finds of two gems.
class Expeditions : public OwnedThings {
protected:
    // With a single row in the table the kind of route is certain, and just the duration varies.
    // Both rewards are drawn from one entry, which a record holds as "Currency(HardCurrency,2)",
    // so an expedition pays 2 * 2 = 4.
    Expeditions() {
        load<ExpeditionInfoManager>(R"rows([{"rarity": "common", "probability": 1, "duration": "1h",
            "durationVariation": "10m", "rewardCount": 2, "rewardList": ["Currency(HardCurrency,2,1)"]}])rows");
        expeditions->loadExpeditionDataFromLocal({});
    }
    Ref<const ExpeditionRecord> offer(int index) const { return expeditions->expeditionRecordsSeq->at(index); }
    // An expedition whose time is up stays the active one until it is redeemed, so "back" differs
    // from "choosing".
    std::string state() const {
        const auto active = expeditions->activeExpeditionSeq->tryGetContent();
        return !active ? "choosing" : (*active)->remainingSeconds() > 0 ? "under way" : "back";
    }
    // The key of the error text. It is empty if the outcome carries no LocalizedException, be it a
    // success or an error of another kind.
    static std::string failure(const Validation<bool>& outcome) {
        const auto* error = outcome.exception().as<LocalizedException>();
        return error ? error->localizationKey.key : "";
    }
    // The game is closed and started again so much later.
    void restartAfter(TimeSpan time) {
        // The save is taken before the empty load wipes the running expedition. The clock moves
        // while the controller knows of none, so the time away can be counted from the saved
        // record alone.
        ProfileData saved;
        expeditions->saveExpeditionDataToLocal(saved);
        expeditions->loadExpeditionDataFromLocal({});
        WallClock::advance(time);
        expeditions->loadExpeditionDataFromLocal(saved);
    }
    BigInt gems() const { return balance(CurrencyType::HardCurrency); }

    const Ref<ExpeditionController> expeditions = ExpeditionController::instance();
    const std::string onTheWay = "Exception_Expedition_ActiveExpedition",
                      nobody = "Exception_Expedition_NoActiveExpedition";
};

}  // namespace

TEST_F(Expeditions, TheScoutTakesOneRouteAtATimeAndBringsItsFindsOnce) {
    int redeemed = 0, changes = 0;
    const auto counting = expeditions->onRedeemExpedition.register_([&] { ++redeemed; });
    EXPECT_EQ(failure(expeditions->redeemExpedition()), nobody);
    // Keeps the old offer, so that the end of the test can tell it from the new one in the same
    // place.
    const auto taken = offer(1);
    EXPECT_TRUE(expeditions->startExpedition(*taken).value());
    EXPECT_EQ(failure(expeditions->startExpedition(*offer(0))), onTheWay);
    EXPECT_EQ(failure(expeditions->refreshExpedition()), onTheWay);
    // Registered after the start, so the change made by starting isn't counted.
    const auto watching =
        expeditions->activeExpeditionSeq->onUpdated().register_([&](int, const auto&, const auto&) { ++changes; });
    WallClock::advance(taken->duration - TimeSpan::fromSeconds(1));
    steps(1);
    EXPECT_EQ(state(), "under way");
    EXPECT_EQ(changes, 0);
    WallClock::advance(TimeSpan::fromSeconds(1));
    steps(1);
    EXPECT_EQ(state(), "back");
    EXPECT_EQ(changes, 1);  // whoever watches is told of the end
    EXPECT_TRUE(expeditions->redeemExpedition().value());
    EXPECT_EQ(failure(expeditions->redeemExpedition()), nobody);
    // Two finds of two gems. The second attempt to redeem added nothing.
    EXPECT_EQ(gems(), 4);
    EXPECT_EQ(redeemed, 1);
    EXPECT_EQ(expeditions->expeditionRecordsSeq->count(), 3);
    EXPECT_NE(offer(1), taken);
}

TEST_F(Expeditions, AnExpeditionGoesOnWhileTheGameIsClosed) {
    expeditions->startExpedition(*offer(2));
    // No route takes less than 50 minutes, so after 30 it is still under way. With the 40 that
    // follow, 70 minutes have passed, more than the longest route takes.
    restartAfter(TimeSpan::fromMinutes(30));
    EXPECT_EQ(state(), "under way");
    WallClock::advance(TimeSpan::fromMinutes(40));
    steps(1);
    EXPECT_EQ(state(), "back");
    // An expedition that ended before the game was closed is still there after another hour, and
    // its finds can still be taken.
    restartAfter(TimeSpan::fromHours(1));
    EXPECT_EQ(state(), "back");
    expeditions->redeemExpedition();
    EXPECT_EQ(gems(), 4);
}

TEST_F(Expeditions, AnAdvertisementCutsTheTime) {
    const auto ads = std::make_shared<Advertisements>();
    // The test keeps its own pointer to the installed service, so later changes of watched reach
    // the controller.
    Service<IAdService>::install(ads);
    EXPECT_EQ(failure(expeditions->speedupExpedition(60)->exception()), nobody);
    expeditions->startExpedition(*offer(0));
    ads->watched = false;
    // Two hours would have been enough to end it, but an advertisement that wasn't watched cuts
    // nothing.
    EXPECT_FALSE(expeditions->speedupExpedition(7200)->value());
    EXPECT_EQ(state(), "under way");
    ads->watched = true;
    // A minute less leaves at least 49 minutes of the shortest route. The two hours that follow
    // are more than what is left, and the expedition simply ends.
    EXPECT_TRUE(expeditions->speedupExpedition(60)->value());
    EXPECT_EQ(state(), "under way");
    EXPECT_TRUE(expeditions->speedupExpedition(7200)->value());
    EXPECT_EQ(state(), "back");
}

TEST_F(Expeditions, AFindThatCannotBeGivenYetWaitsAndNothingIsGivenTwice) {
    int redeemed = 0;
    const auto counting = expeditions->onRedeemExpedition.register_([&] { ++redeemed; });
    const SubscriptionReward delivery(SubscriptionType::StandardDailyDelivery, 3);
    // The player already has this delivery, so the same reward can't be given again until the
    // purchase record is cleared.
    ShopController::instance()->giveSubscription(delivery);
    const auto record = std::make_shared<ExpeditionRecord>(*offer(0));
    // With a start time the loaded record becomes the active expedition instead of an offer.
    record->startTime_ = WallClock::now();
    record->rewards = {delivery.encode(), "Currency(HardCurrency,5)"};
    ProfileData saved;
    saved.Expedition = {record};
    expeditions->loadExpeditionDataFromLocal(saved);
    // The first attempt pays the gems, fails on the delivery and keeps the expedition. The second
    // fails in the same way without paying the gems again. Listeners hear nothing until the last
    // find has been given.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(failure(expeditions->redeemExpedition()), "Exception_Purchasing_InvalidRewards");
        EXPECT_EQ(gems(), 5);
        EXPECT_EQ(redeemed, 0);
    }
    ShopController::instance()->clearPurchaseRecord();
    EXPECT_TRUE(expeditions->redeemExpedition().value());
    EXPECT_EQ(gems(), 5);
    EXPECT_EQ(redeemed, 1);
    EXPECT_EQ(state(), "choosing");
}

TEST_F(Expeditions, FindsThatNobodyKnowsAreDrawnAnew) {
    ProfileData saved;
    // The first element names its type, which lets the brace lists after it become vectors too.
    // One unknown find is enough for the whole list to be drawn anew, so the known gem beside the
    // unicorn goes as well.
    for (const std::vector<std::string>& rewards : {std::vector<std::string>{},
                                                    {"Currency(HardCurrency,1)", "Unicorn(1)"},
                                                    {"Character(Dragon,nobody)"},
                                                    {"Currency(HardCurrency,7)"}}) {
        const auto record = std::make_shared<ExpeditionRecord>(*offer(0));
        record->rewards = rewards;
        // A wrong index on purpose: after loading, a record has the index of its place in the
        // list, 3 for the last one.
        record->index = 9;
        saved.Expedition.push_back(record);
    }
    expeditions->loadExpeditionDataFromLocal(saved);
    const std::vector<std::string> drawn(2, "Currency(HardCurrency,2)");
    for (int i = 0; i < 3; ++i) EXPECT_EQ(offer(i)->rewards, drawn);
    EXPECT_EQ(offer(3)->rewards, std::vector<std::string>{"Currency(HardCurrency,7)"});
    EXPECT_EQ(offer(3)->index, 3);
}

TEST_F(Expeditions, ALengthIsReadFromItsText) {
    // Units must come in the order hours, minutes, seconds, and text that begins out of order
    // gives 0. A repeated unit counts once, so "2h2h" is 7200. A number without a unit gives 0.
    const std::pair<const char*, int> cases[] = {{"1h30m", 5400}, {"45m", 2700},  {"90s", 90}, {"1h5s", 3605},
                                                 {"30m1h", 0},    {"2h2h", 7200}, {"", 0},     {"90", 0}};
    for (const auto& [text, seconds] : cases) EXPECT_EQ(ExpeditionController::stringToSeconds(text), seconds) << text;
    for (int i = 0; i < 100; ++i) {
        expeditions->refreshExpedition();
        // An hour is 3600 seconds and the variation 600, which allows 3000 up to but not including
        // 4200.
        EXPECT_GE(offer(0)->duration.totalSeconds(), 3000);
        EXPECT_LT(offer(0)->duration.totalSeconds(), 4200);
    }
}
