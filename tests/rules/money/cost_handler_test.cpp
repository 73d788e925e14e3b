/*
 * Checks that prices written as text are read, shown and paid as a whole. Each test starts from
 * the same stock of coins, gems and souls, and belongings() takes a snapshot of it to compare
 * with. The payment test walks through a table: it asks whether the price can be paid, tries two
 * purchases that must fail, then pays for real and loads the saved profile again for the next
 * case.
 */
#include "rules/money/cost_handler.h"

#include "rules/tower/statistic_controller.h"
#include "tests/rules/items/owned_things.h"

using namespace Kelmar;

namespace {

class Costs : public OwnedThings {
protected:
    Costs() {
        purse->addMoney(CurrencyType::Soft0, 100);
        purse->addMoney(CurrencyType::HardCurrency, 100);
        // Up to 12 souls can be paid for dragon 1: its own 4 go first, and general ones make up
        // the rest.
        inventory->addSpecificDragonSoul(1, 4);
        inventory->addGeneralDragonSoul(Rarity::rarity1, 8);
    }
    // Coins, gems, the dragon's souls, general ones; coins that were ever spent.
    std::vector<BigInt> belongings() const {
        return {balance(CurrencyType::Soft0), balance(CurrencyType::HardCurrency),
                inventory->getSpecificSoulItemCount(1), inventory->getGeneralSoulItemCount(Rarity::rarity1),
                StatisticController::instance()->getStatistic<BigInt>("Soft0")};
    }
};

}  // namespace

TEST_F(Costs, AreReadFromTablesAndShownOnButtons) {
    const std::pair<const char*, const char*> cases[] = {
        {"Currency(HardCurrency,5000)", "<sprite name=currency_HardCurrency>5000"},
        {"currency( Soft1 , 1e15 )", "<sprite name=currency_Soft1>1.00aa"}};
    for (const auto& [text, shown] : cases) EXPECT_EQ(CostHandler::decodeCost(text)->toString(), shown);
    EXPECT_EQ(CostHandler::decodeCost("DragonSoul(30)")->type(), CostType::DragonSoul);
    // Each text breaks a rule: no text, an unknown kind, a currency in the wrong case, a fraction,
    // a missing amount, a word for a number, a negative number.
    for (const char* text : {"", "Gold(5)", "Currency(soft0,10)", "Currency(Soft0,2.5)", "Currency(Soft0)",
                             "DragonSoul(many)", "DragonSoul(-1)"})
        EXPECT_ANY_THROW(CostHandler::decodeCost(text)) << text;
}

TEST_F(Costs, AreAddedUpAndPaidTogetherOrNotAtAll) {
    struct Case {
        std::vector<std::string> price;
        std::vector<BigInt> left;  // empty: it can't be paid
        std::string error = "Exception_NotEnoughQuantity";
    };
    // Amounts of one kind are summed before they are compared: 50 and 60 gems are each within 100,
    // but 110 is not. DragonSoul(3) and DragonSoul(9) take exactly 4 + 8, while 3 + 10 would need
    // 13. An empty price can be paid and changes nothing.
    const Case cases[] = {
        {{"Currency(HardCurrency,50)", "Currency(HardCurrency,60)"}, {}, "Exception_NotEnoughMoneyCustom"},
        {{"Currency(HardCurrency,50)", "Currency(HardCurrency,50)"}, {100, 0, 4, 8, 0}},
        {{"Currency(Soft0,60)", "Currency(HardCurrency,101)"}, {}},
        {{"Currency(Soft0,60)", "Currency(HardCurrency,100)"}, {40, 0, 4, 8, 60}},
        {{"DragonSoul(3)", "DragonSoul(10)"}, {}},
        {{"DragonSoul(3)", "DragonSoul(9)"}, {100, 100, 0, 0, 0}},
        {{"Currency(Soft0,1)", "DragonSoul(13)"}, {}},
        {{"Currency(Soft0,1)", "DragonSoul(2)"}, {99, 100, 2, 8, 1}},
        {{}, {100, 100, 4, 8, 0}},
    };
    const auto before = belongings();
    const ProfileData start = saved();
    for (const Case& c : cases) {
        const std::string shown = testing::PrintToString(c.price);
        const auto price = CostHandler::decodeCosts(c.price, 1);
        const bool payable = !c.left.empty();
        EXPECT_EQ(CostHandler::hasEnough(price), payable) << shown;

        int asked = 0;
        // The callback hands over the goods. It runs once if the price can be paid and not at all
        // otherwise, and when it answers with an Error nothing may stay paid.
        const auto refused = CostHandler::purchase(price, [&]() -> Validation<bool> {
            ++asked;
            return Error("Sold out");
        });
        EXPECT_THAT(refused.exception().message(), testing::HasSubstr(payable ? "Sold out" : c.error)) << shown;
        EXPECT_ANY_THROW(CostHandler::purchase(price, []() -> bool { throw Error("Burnt"); }).exception().rethrow());
        EXPECT_EQ(asked, payable);
        EXPECT_EQ(belongings(), before) << shown;

        if (!payable) continue;
        EXPECT_TRUE(CostHandler::consume(price).value()) << shown;
        EXPECT_EQ(belongings(), c.left) << shown;
        // The local variable start hides the method, hence this->. The statistic is set to zero by
        // hand because the table expects the coins spent in one case alone.
        this->start(start);
        StatisticController::instance()->setStatistic("Soft0", BigInt());
    }
}

TEST_F(Costs, InSoulsAreThoseOfOneDragon) {
    // Without a dragon even a single soul is refused, although 8 general ones are there.
    EXPECT_FALSE(inventory->hasEnoughDragonSouls({-1, 1}));  // nobody has said whose
    EXPECT_TRUE(inventory->consumeDragonSouls({-1, 1}).hasException());
    EXPECT_FALSE(inventory->hasEnoughDragonSouls({1, 13}));
    // Takes the dragon's own 4 and 6 of the 8 general ones.
    EXPECT_TRUE(inventory->consumeDragonSouls({1, 10}).value());
    EXPECT_EQ(belongings(), (std::vector<BigInt>{100, 100, 0, 2, 0}));
}
