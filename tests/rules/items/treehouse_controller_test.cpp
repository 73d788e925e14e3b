/*
 * Follows a treehouse room from the start of an upgrade to its end, with the clock moved by hand.
 * Starting takes the price and raises the paid level at once, while the working level and its buff
 * follow only when the time is up. The tests reach that end by waiting, by an ad, by gems and
 * across a save, and read both levels from one short text.
 */
#include "rules/items/treehouse_controller.h"

#include "online/ad_service.h"
#include "online/server_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/save/profile_data.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

constexpr auto room = TreehouseType::increaseDamage;

// An ad service that answers at once, with an outcome the test can change between calls.
struct Advertisements : IAdService {
    Ref<Future<bool>> showRewardedAd(const std::string&) override { return Future<>::success(watched); }
    bool watched = true;
};

// Two levels that take one and three hours. The player can pay for everything once.
class Treehouse : public RunningEngine {
protected:
    Treehouse() {
        SchedulerFactory::setConstructor(&make<SynchronizedScheduler>);
        WallClock::set(DateTime::of(2024, 5, 1, 12));
        SynchronizedTime::setInitialized(true);
        WorldInfoManager::instance()->add(std::make_shared<WorldInfo>(WorldInfo{.worldID = "1"}));
        const auto info = std::make_shared<TreehouseInfo>();
        info->type = room;
        // Each row holds the level, its price in coins, its minutes, its price in gems for a skip,
        // and the buff. The purse below gets 100 + 200 coins for both levels but only 9 gems,
        // enough for one skip of level 2.
        info->list = {{1, 100, 60, 7, 1.5f}, {2, 200, 180, 9, 2.f}};
        TreehouseInfoManager::instance()->add(info);
        // Fetched in the constructor's body, after the world and room tables have been filled.
        money = UserProfileController::instance();
        treehouse = TreehouseController::instance();
        money->addMoney(CurrencyType::Soft0, 300);
        money->addMoney(CurrencyType::HardCurrency, 9);
    }
    // Moving the clock alone changes nothing in the room; the step that follows lets the running
    // game notice that the time is up.
    void pass(double minutes) {
        WallClock::advance(TimeSpan::fromMinutes(minutes));
        steps(1);
    }
    // Reads as the working level, the paid level and the buff. "0 of 1, ×1" is a first level still
    // being built.
    std::string state() const {
        const auto& record = *treehouse->treehouseMap->at(room);
        return fmt::format("{} of {}, ×{}", record.currentLevel(), record.level, treehouse->getTreehouseRoomBuff(room));
    }
    BigInt balance(CurrencyType currency) const { return money->currencyMap->at(currency); }

    Ref<UserProfileController> money;
    Ref<TreehouseController> treehouse;
    const TimeSpan twoHours = TimeSpan::fromHours(2);
};

// Returns an empty text if the error is not a localized one, so comparing with a key also checks
// the kind of error.
std::string failure(const Validation<bool>& outcome) {
    const auto* error = outcome.exception().as<LocalizedException>();
    return error ? error->localizationKey.key : "";
}

}  // namespace

TEST_F(Treehouse, ALevelWorksOnceItIsFinished) {
    EXPECT_EQ(state(), "0 of 0, ×1");
    EXPECT_TRUE(treehouse->startUpgrade(room).value());
    EXPECT_EQ(state(), "0 of 1, ×1");
    EXPECT_EQ(failure(treehouse->startUpgrade(room)), "Exception_Treehouse_AlreadyUpgrading");
    // Counting begins after the start, so the update made by starting is not included. Nothing is
    // announced at 59 minutes, and exactly one update comes at 60.01, when the hour is over.
    int told = 0;
    const auto listening = treehouse->treehouseMap->onUpdated().register_(
        [&](TreehouseType, const Ref<const TreehouseRecord>&, const Ref<const TreehouseRecord>&) { ++told; });
    pass(59);
    EXPECT_EQ(told, 0);
    pass(1.01);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(state(), "1 of 1, ×1.5");
    EXPECT_TRUE(treehouse->startUpgrade(room).value());
    EXPECT_EQ(state(), "1 of 2, ×1.5");
    EXPECT_EQ(failure(treehouse->startUpgrade(room)), "Exception_Treehouse_MaxUpgrade");
    EXPECT_EQ(balance(CurrencyType::Soft0), 0);
}

TEST_F(Treehouse, TheWorkCanBeCutShort) {
    // With no work under way there is nothing to skip, so this fails although the player has the
    // gems.
    EXPECT_EQ(failure(treehouse->skipUpgradeTimeWithCurrency(room, twoHours)), "Exception_Treehouse_SkipFailed");
    treehouse->startUpgrade(room);
    const auto ads = std::make_shared<Advertisements>();
    Service<IAdService>::install(ads);
    // An ad that was not watched to the end is no error: the answer is false and the work goes on
    // as before.
    ads->watched = false;
    EXPECT_FALSE(treehouse->skipUpgradeTimeWithAd(room, twoHours)->value());
    EXPECT_EQ(state(), "0 of 1, ×1");
    ads->watched = true;
    // Two hours cover the whole hour of level 1, so it is finished without waiting for a step.
    EXPECT_TRUE(treehouse->skipUpgradeTimeWithAd(room, twoHours)->value());
    EXPECT_EQ(state(), "1 of 1, ×1.5");

    treehouse->startUpgrade(room);
    // Level 2 takes three hours, so a skip of two leaves one: it is still unfinished after 59
    // minutes and done after 60.01.
    EXPECT_TRUE(treehouse->skipUpgradeTimeWithCurrency(room, twoHours).value());
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 0);  // the price of the level that is being built
    EXPECT_EQ(state(), "1 of 2, ×1.5");
    EXPECT_TRUE(treehouse->skipUpgradeTimeWithCurrency(room, twoHours).hasException());
    pass(59);
    EXPECT_EQ(state(), "1 of 2, ×1.5");
    pass(1.01);
    EXPECT_EQ(state(), "2 of 2, ×2");
}

TEST_F(Treehouse, TheWorkGoesOnAfterALoadAndForgetsTheFormerProfile) {
    treehouse->startUpgrade(room);
    ProfileData saved;
    treehouse->saveTreehouseDataToLocal(saved);
    // An empty profile must clear the work of the one before, or the next player would inherit it.
    treehouse->loadTreehouseDataFromLocal({});
    EXPECT_EQ(state(), "0 of 0, ×1");
    // These 30 minutes pass while another profile is loaded and count all the same. With the later
    // 30.01 they exceed the hour.
    pass(30);
    treehouse->loadTreehouseDataFromLocal(saved);
    EXPECT_EQ(state(), "0 of 1, ×1");
    pass(30.01);
    EXPECT_EQ(state(), "1 of 1, ×1.5");

    // The bank room has no row in this table, so its record is dropped. The known room claims
    // level 9 and is brought down to 2, the highest level there is.
    const auto unknown = std::make_shared<TreehouseRecord>(TreehouseType::increaseBankLoad);
    const auto higher = std::make_shared<TreehouseRecord>(room);
    higher->level = 9;
    saved.Treehouse = {unknown, higher};
    treehouse->loadTreehouseDataFromLocal(saved);  // from a game with other rooms and more levels
    EXPECT_EQ(treehouse->treehouseMap->count(), 1);
    EXPECT_EQ(state(), "2 of 2, ×2");
}
