#include "rules/money/cost_handler.h"

#include "core/localized_exception.h"
#include "online/server_controller.h"
#include "rules/money/user_profile_controller.h"
#include "tests/engine/running_engine.h"

using namespace Kelmar;

namespace {

class Costs : public RunningEngine {
protected:
    Costs() {
        SchedulerFactory::use<SynchronizedScheduler>();
        WorldInfoManager::instance()->add(std::make_shared<WorldInfo>(WorldInfo{.worldID = "1"}));
        const auto money = UserProfileController::instance();
        money->addMoney(CurrencyType::Soft0, 100);
        money->addMoney(CurrencyType::HardCurrency, 5);
    }
    static BigInt balance(CurrencyType currency) {
        return UserProfileController::instance()->currencyMap->at(currency);
    }
};

}  // namespace

TEST_F(Costs, AreReadFromTablesAndShownOnButtons) {
    const std::pair<const char*, const char*> cases[] = {
        {"Currency(HardCurrency,5000)", "<sprite name=currency_HardCurrency>5000"},
        {"currency( Soft1 , 1e15 )", "<sprite name=currency_Soft1>1.00aa"}};
    for (const auto& [text, shown] : cases) EXPECT_EQ(CostHandler::decodeCost(text)->toString(), shown);
    EXPECT_EQ(CostHandler::decodeCost("DragonSoul(30)")->type(), CostType::DragonSoul);
    for (const char* text : {"", "Gold(5)", "Currency(soft0,10)", "Currency(Soft0,2.5)", "Currency(Soft0)",
                             "DragonSoul(many)", "DragonSoul(-1)"})
        EXPECT_ANY_THROW(CostHandler::decodeCost(text)) << text;
}

TEST_F(Costs, ArePaidTogetherOrNotAtAll) {
    const auto tooMuch =
        CostHandler::consume(CostHandler::decodeCosts({"Currency(Soft0,60)", "Currency(HardCurrency,6)"}));
    EXPECT_EQ(tooMuch.exception().as<LocalizedException>()->localizationKey.key, "Exception_NotEnoughQuantity");
    EXPECT_EQ(balance(CurrencyType::Soft0), 100);
    EXPECT_TRUE(
        CostHandler::consume(CostHandler::decodeCosts({"Currency(Soft0,60)", "Currency(HardCurrency,5)"})).value());
    EXPECT_EQ(balance(CurrencyType::Soft0), 40);
    EXPECT_EQ(balance(CurrencyType::HardCurrency), 0);
    EXPECT_TRUE(CostHandler::hasEnough(CostHandler::Costs{}));
}
