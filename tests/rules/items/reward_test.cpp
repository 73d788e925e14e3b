/*
 * Takes rewards from their text form to the player: parsing and writing, the names shown for them,
 * and their delivery to purse, boosts and inventory. Texts become reward objects through the
 * dispatcher, which also hands them out and queues a receipt for each one that arrived. The
 * fixture puts a recording receipt service in place of the game's, so a test can read back what
 * would be shown.
 */
#include "rules/items/reward.h"

#include "rules/flow/receipt_service.h"
#include "rules/items/chest_controller.h"
#include "rules/texts/localization.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;
using testing::ElementsAre;

namespace {

class Rewards : public OwnedThings {
protected:
    struct Receipts final : IReceipts {
        // Keeps the encoded text instead of the reward, so the queue can be compared with plain
        // strings.
        void enqueue(const Ref<const IReward>& reward) override { queue.push_back(reward->encode()); }
        std::vector<std::string> queue;
    };
    // The member is declared further down but is already initialized here, since the constructor's
    // body runs after all members.
    Rewards() { Service<IReceipts>::install(receipts); }
    const Ref<Receipts> receipts = make<Receipts>();
};

}  // namespace

TEST_F(Rewards, AreReadAndWritten) {
    // The second column is the canonical form: numbers are written out and durations turned into
    // seconds, so 30m becomes 1800 and 4h becomes 14400. The kind may be written in lower case, as
    // the second row shows.
    const std::pair<const char*, const char*> cases[] = {
        {"Currency(Soft0, 1e3)", "Currency(Soft0,1000)"},
        {"currency(HardCurrency,50)", "Currency(HardCurrency,50)"},
        {"Character(BankManager,hodge)", "Character(BankManager,hodge)"},
        {"Boost(2,30m,3)", "Boost(2,1800,3)"},
        {"InstantCash(4h,1)", "InstantCash(14400,1)"},
        {"InstantCash(90,1)", "InstantCash(90,1)"},
        {"DragonSoul(General,3,10)", "DragonSoul(General,3,10)"},
        {"Chest(RareChest,2,0.25)", "Chest(RareChest,2)"},  // pools put their shares at the end
        {"Subscription(StandardDailyDelivery,30)", "Subscription(StandardDailyDelivery,30)"},
        {"DailyReward(Premium,30)", "DailyReward(Premium,30)"},
        {"NonConsumable(Double_Forever_Idle)", "NonConsumable(Double_Forever_Idle)"},
    };
    for (const auto& [text, written] : cases) {
        EXPECT_EQ(RewardDispatcher::decodeReward(text)->encode(), written);
        // The canonical form must survive another round unchanged, or a stored reward would alter
        // each time it is saved.
        EXPECT_EQ(RewardDispatcher::decodeReward(written)->encode(), written);
    }
    // Among these, a chest's name must match in case although the kind need not, a duration takes
    // only one unit, a missing argument is not filled in, amounts must be whole and fit their
    // type, and a currency is given by name and not by number.
    for (const char* wrong : {"", "Coins(5)", "Chest(rarechest,1)", "InstantCash(1h30m,1)", "InstantCash(90)",
                              "Currency(Soft0,2.5)", "Boost(2,30m,99999999999)", "Currency(0,5)"})
        EXPECT_ANY_THROW(RewardDispatcher::decodeReward(wrong)) << wrong;
    EXPECT_EQ(RewardDispatcher::decodeRewardAs<CurrencyReward>("Currency(Soft1,5)")->amount, 5);
    EXPECT_THROW(RewardDispatcher::decodeRewardAs<BoostReward>("Currency(Soft1,5)"), TypeCastError);
}

TEST_F(Rewards, HaveNames) {
    load<LocalizationInfoManager>(R"([{"key": "Item_Currency_HardCurrency", "English": "Gems"},
        {"key": "Item_Currency_Soft0", "English": "Coins"}, {"key": "Item_Boost", "English": "x{0} for {1}"},
        {"key": "Item_Amount", "English": "{0}, x{1}"},
        {"key": "TimerFormat_Hh", "English": "{0} hours"}, {"key": "Item_DragonSoul_Specific", "English": "{0} Soul"},
        {"key": "Name_ember", "English": "Ember"}, {"key": "Item_DragonSoul_General_2", "English": "Fine Soul"}])");
    // Gems are shown in full while coins are shortened, 12345 to 12.3k. A boost's quantity does
    // not appear. The specific soul finds its name through dragonIndex 1, which leads to ember;
    // the general one has its number in the key.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Currency(HardCurrency,12345)", "Gems", "Gems, x12345"},
        {"Currency(Soft0,12345)", "Coins", "Coins, x12.3k"},
        {"Boost(2,3h,5)", "x2 for 3 hours", "x2 for 3 hours"},
        {"Character(Dragon,ember)", "Ember", "Ember"},
        {"DragonSoul(Specific,1,4)", "Ember Soul", "Ember Soul, x4"},
        {"DragonSoul(General,2,4)", "Fine Soul", "Fine Soul, x4"},
    };
    for (const auto& [text, title, description] : cases) {
        const auto reward = RewardDispatcher::decodeReward(text);
        EXPECT_EQ(reward->localizedTitle(), title);
        EXPECT_EQ(reward->localizedDescription(), description);
    }
}

TEST_F(Rewards, GoWhereTheyBelongAndAreShownLater) {
    const auto rewards = RewardDispatcher::decodeRewards(
        {"Currency(HardCurrency,5)", "Character(Dragon,nobody)", "Boost(2,60,3)", "Character(Dragon,ember)"});
    // The second of the four rewards fails, and its error is kept in the result. Receipts are
    // queued only for rewards that arrived, in the order given, so a player is never shown
    // something that was not received.
    const auto given = RewardDispatcher::dispatch(rewards);
    EXPECT_EQ(given.exception().message(), "Invalid DragonID: nobody");  // the others arrive all the same
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 5);
    EXPECT_EQ(inventory->boostItemMap->at({2, 60})->quantity, 3);
    EXPECT_EQ(inventory->dragonMap->count(), 1);
    EXPECT_THAT(receipts->queue, ElementsAre("Currency(HardCurrency,5)", "Boost(2,60,3)", "Character(Dragon,ember)"));
    EXPECT_FALSE(RewardDispatcher::dispatch(std::vector<Ref<const IReward>>()).hasException());
}
