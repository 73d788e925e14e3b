/*
 * Tests the level values that the tower works with after all factors are applied, and the price
 * sums over several levels. The first tests read entries through the static get() functions, which
 * hand out a kept entry until a factor such as a prestige changes. The last one compares
 * LevelPrices with a slow loop that buys one level after another.
 */
#include "rules/tower/adjusted_level_info.h"

#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

// Writes a number with exactly six decimals, so that a difference in the last one shows up. Small
// numbers are padded to seven digits to leave one before the point: 5 millionths become "0000005"
// and then "0.000005".
std::string exact(const BigIntFloat& number) {
    std::string digits = number.withAccuracy(6).bigInteger.str();
    digits.insert(0, 7 - std::min<std::size_t>(digits.size(), 7), '0');
    return digits.insert(digits.size() - 6, ".");
}

using AdjustedLevelInfo = OwnedThings;

}  // namespace

TEST_F(AdjustedLevelInfo, LevelsWorkAsFastAsTheirWaysAllow) {
    const auto bank = AdjustedBankLevelInfo::get("1", 1);
    EXPECT_EQ(exact(bank->totalTransportation), "42.857142");  // 300 in 2 + 5 seconds
    EXPECT_EQ(exact(AdjustedElevatorLevelInfo::get("1", 1)->totalTransportation), "16.666666");
    const auto dearer = AdjustedBankLevelInfo::get("2", 2);
    EXPECT_EQ(dearer->softCurrencyCost, 150);
    EXPECT_EQ(exact(dearer->loadPerTransporter), "2000.000000");
    EXPECT_EQ(exact(dearer->loadingSpeed), "500.000000");
}

// Asking twice must give the very same entry, not an equal one. A prestige is told once and leads
// to new values: the reward in world "2" goes from 100 to 300, while world "4" keeps its 10.
TEST_F(AdjustedLevelInfo, EntriesStayUntilAFactorChanges) {
    int told = 0;
    const auto listening = AdjustedEggRowInfo::onRecalculateInfo().register_([&] { ++told; });
    const auto before = AdjustedEggRowInfo::get("2", 1);
    EXPECT_EQ(AdjustedEggRowInfo::get("2", 1), before);
    EXPECT_EQ(exact(before->eggReward), "100.000000");
    EXPECT_EQ(before->eggHealth, 20);
    EXPECT_EQ(before->walkingSpeed, 0.5f);

    PrestigeController::instance()->prestige(Awaken::Awaken0);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(exact(AdjustedEggRowInfo::get("2", 1)->eggReward), "300.000000");
    EXPECT_EQ(exact(AdjustedEggRowInfo::get("4", 1)->eggReward), "10.000000");  // another tier
    EXPECT_EQ(exact(AdjustedDragonLevelInfo::get(Awaken::Awaken0, Rarity::rarity1, 7)->damageMultiplier), "14.000000");
}

// The next payout is looked for strictly above the given level: from level 1 it is found, from
// level 2 there is none left. Before the first payout, and after the last, the result is empty.
TEST_F(AdjustedLevelInfo, PayoutsAreFoundAroundALevel) {
    EXPECT_FALSE(AdjustedBankLevelInfo::getLastPayoutInfo("1", 1));
    EXPECT_EQ(AdjustedBankLevelInfo::getNextPayoutInfo("1", 1)->hardCurrencyPayout, 5);
    EXPECT_FALSE(AdjustedBankLevelInfo::getNextPayoutInfo("1", 2));
    EXPECT_EQ(AdjustedBankLevelInfo::getAllPayoutInfoWithinRange("1", 1, 3).size(), 1u);
}

// Against adding up level by level, as one would by hand.
TEST(LevelPrices, AreThoseOfTheLevelsOneByOne) {
    // costs[i] is the price of reaching level i + 1, and level 1 is free. With whole-number
    // division the row begins 0, 7, 17, 32 and ends at level 60.
    std::vector<BigInt> costs = {0};
    for (int i = 1; i < 60; ++i) costs.push_back(costs.back() * 3 / 2 + 7);
    const std::vector<BigIntFloat> factorCases[] = {{}, {0.7f}, {0.333333f, 0.85f}, {0.7f, 1 - 0.123456f}};
    for (const auto& factors : factorCases) {
        const LevelPrices prices = LevelPrices(costs).times(factors);
        // The factors are applied without rounding in between; only the finished total is turned
        // into a whole number below. Rounding each level would let the sums drift apart.
        const auto priceOf = [&](int level) {
            BigIntFloat price(costs[level - 1]);
            for (const auto& factor : factors) price *= factor;
            return price;
        };
        for (const int level : {0, 1, 10, 59, 60})
            for (const BigInt& balance : {BigInt(0), BigInt(6), BigInt(7), BigInt(1000), BigInt("123456789012")}) {
                BigIntFloat total = 0, last = 0;
                int levels = 0;
                // Buys until the total exceeds the balance or level 60 is reached, so it may go
                // one level too far, which is then taken back. From level 1 with a balance of 7
                // and no factors, level 2 brings the total to 7 and level 3 to 24; one step back
                // leaves 1 level for 7.
                while (balance >= total && level + levels < 60) {
                    last = priceOf(level + ++levels);
                    total += last;
                }
                if (total > balance) {
                    --levels;
                    total = total - last;
                }
                const auto purchase = prices.affordable(level, balance);
                EXPECT_EQ(purchase.levels, levels) << level << " " << balance;
                EXPECT_EQ(purchase.price, static_cast<BigInt>(total)) << level << " " << balance;
                EXPECT_EQ(prices.price(level, levels), purchase.price);
            }
    }
    EXPECT_EQ(LevelPrices(costs).price(5, 0), 0);
    // Two levels on from 59 would be 60 and 61, but the prices end at 60.
    EXPECT_ANY_THROW(LevelPrices(costs).price(59, 2));
}
