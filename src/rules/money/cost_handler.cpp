#include "rules/money/cost_handler.h"

#include "core/localized_exception.h"
#include "core/parse.h"
#include "futures/concurrent_extension.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/info_util.h"
#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {

std::string CurrencyCost::toString() const {
    const bool counted = currencyType == CurrencyType::HardCurrency || currencyType == CurrencyType::InvasionToken;
    return CurrencyHelper::setRichSpritePrefix(currencyType,
                                               counted ? amount.str() : BigIntHelper::toDisplayString(amount));
}

Ref<const ICost> CostHandler::decodeCost(const std::string& text, int dragonIndex) {
    std::vector<std::string> arguments;
    switch (InfoUtil::parseCommand<CostType>(text, arguments)) {
        case CostType::Currency:
            return std::make_shared<CurrencyCost>(EnumExtension::parseAsEnum<CurrencyType>(arguments.at(0)),
                                                  InfoUtil::parseAmount(arguments.at(1)));
        case CostType::DragonSoul:
            if (const auto amount = parseInt(arguments.at(0)); amount && *amount >= 0)
                return std::make_shared<DragonSoulCost>(dragonIndex, *amount);
    }
    throw FormatError("This is no cost: " + text);
}

CostHandler::Costs CostHandler::decodeCosts(const std::vector<std::string>& texts, int dragonIndex) {
    Costs costs;
    for (const std::string& text : texts) costs.push_back(decodeCost(text, dragonIndex));
    return costs;
}

bool CostHandler::hasEnough(const ICost& cost) {
    if (const auto* souls = dynamic_cast<const DragonSoulCost*>(&cost))
        return InventoryController::instance()->hasEnoughDragonSouls(*souls);
    const auto& price = dynamic_cast<const CurrencyCost&>(cost);
    const BigInt* balance = UserProfileController::instance()->currencyMap->tryGetValue(price.currencyType);
    return balance && *balance >= price.amount;
}

bool CostHandler::hasEnough(const Costs& costs) {
    return std::all_of(costs.begin(), costs.end(), [](const auto& cost) { return hasEnough(*cost); });
}

Validation<bool> CostHandler::consume(const ICost& cost) {
    if (const auto* souls = dynamic_cast<const DragonSoulCost*>(&cost))
        return InventoryController::instance()->consumeDragonSouls(*souls);
    const auto& price = dynamic_cast<const CurrencyCost&>(cost);
    return UserProfileController::instance()->reduceMoney(price.currencyType, price.amount);
}

Validation<bool> CostHandler::consume(const Costs& costs) {
    if (!hasEnough(costs)) return LocalizedException::notEnoughQuantity();
    std::vector<Validation<bool>> payments;
    for (const auto& cost : costs) payments.push_back(consume(*cost));
    return ConcurrentExtension::batch(payments);
}

}  // namespace Kelmar::inline Hoardkeep
