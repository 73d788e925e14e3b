#pragma once

#include "core/big_int.h"
#include "core/object.h"
#include "core/type_name.h"
#include "futures/validation.h"
#include "rules/money/currency.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class CostType { Currency = 1, DragonSoul = 2 };
BOOST_DESCRIBE_ENUM(CostType, Currency, DragonSoul)

// What the player has to give for something.
struct ICost {
    virtual ~ICost() = default;
    virtual CostType type() const = 0;
    virtual std::string toString() const = 0;  // as buttons show it
};

struct CurrencyCost final : ICost {
    CurrencyCost(CurrencyType currencyType, BigInt amount) : currencyType(currencyType), amount(std::move(amount)) {}
    CostType type() const override { return CostType::Currency; }
    std::string toString() const override;

    CurrencyType currencyType;
    BigInt amount;
};

// Reads costs, which tables write as "Currency(HardCurrency,50)" or "DragonSoul(30)", and has the player pay them.
struct CostHandler {
    using Costs = std::vector<Ref<const ICost>>;

    // A text that is no cost fails. Souls are those of the dragon, where one is given.
    static Ref<const ICost> decodeCost(const std::string& text, int dragonIndex = -1);
    static Costs decodeCosts(const std::vector<std::string>& texts, int dragonIndex = -1);
    template <class T>
    static Ref<const T> decodeCostAs(const std::string& text) {
        if (const auto cost = as<const T>(decodeCost(text))) return cost;
        throw TypeCastError(text + " is no " + typeName<T>());
    }

    static bool hasEnough(const Costs& price);  // for all of it together
    // The one way to sell something: takes the whole price or nothing, then gives what it buys. When `give` fails or
    // throws, everything that was paid goes back, and its error is the result.
    static Validation<bool> purchase(const Costs& price, const std::function<Validation<bool>()>& give);
    static Validation<bool> purchase(const CurrencyCost& price, const std::function<Validation<bool>()>& give);
    // The same where nothing is given in return.
    static Validation<bool> consume(const Costs& price);
};

}  // namespace Kelmar::inline Hoardkeep
