/*
 * Reads prices from text and takes them from the player as a whole or not at all. Each purchase
 * adds its costs up in a Bill, which splits souls into the dragon's own and general ones, checks
 * the balances, pays, and hands the same amounts back if the goods can't be given. The split
 * depends on what the inventory holds when the Bill is built, so a Bill is made for one check or
 * sale and not kept.
 */
#include "rules/money/cost_handler.h"

#include "core/localized_exception.h"
#include "core/ordered_map.h"
#include "core/parse.h"
#include "engine/log.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/info_util.h"
#include "rules/money/user_profile_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

UserProfileController& purse() { return *UserProfileController::instance(); }
InventoryController& inventory() { return *InventoryController::instance(); }

// A price, added up by kind. Of souls the dragon's own ones are taken first, then general ones of its rarity.
class Bill {
public:
    explicit Bill(const CostHandler::Costs& price) {
        // Any cost that is neither souls nor currency makes the reference cast throw.
        for (const auto& cost : price)
            if (const auto souls = as<const DragonSoulCost>(cost))
                add(*souls);
            else
                add(dynamic_cast<const CurrencyCost&>(*cost));
    }

    Validation<bool> check() const {
        for (const auto& [type, amount] : money_) {
            // A currency without an entry counts as too little, whatever the amount.
            const BigInt* balance = purse().currencyMap->tryGetValue(type);
            if (balance && *balance >= amount) continue;
            // The message can name the currency only if nothing else is on the bill. Every soul
            // cost leaves an entry in generalSouls_, even one of 0, so an empty map means there
            // are no soul costs at all.
            if (money_.size() == 1 && generalSouls_.size() == 0) return UserProfileController::notEnoughMoney(type);
            return LocalizedException::notEnoughQuantity();
        }
        // The dragon's own souls need no check, as `add` never takes more of them than there are.
        for (const auto& [rarity, amount] : generalSouls_)
            if (inventory().getGeneralSoulItemCount(rarity) < amount) return LocalizedException::notEnoughQuantity();
        return true;
    }

    // A share of 0 souls is refused, which changes nothing.
    void pay() const {
        for (const auto& [type, amount] : money_) purse().reduceMoney(type, amount);
        for (const auto& [dragon, amount] : souls_) inventory().consumeSpecificDragonSoul(dragon, amount);
        for (const auto& [rarity, amount] : generalSouls_) inventory().consumeGeneralDragonSoul(rarity, amount);
    }

    void payBack() const {
        // Returns the very split that was paid. Working it out anew after paying could divide the
        // souls differently.
        for (const auto& [type, amount] : money_) purse().returnMoney(type, amount);
        for (const auto& [dragon, amount] : souls_) inventory().addSpecificDragonSoul(dragon, amount);
        for (const auto& [rarity, amount] : generalSouls_) inventory().addGeneralDragonSoul(rarity, amount);
    }

private:
    void add(const CurrencyCost& cost) {
        // A negative price would otherwise add money when paid.
        if (cost.amount < 0) throw LocalizedException::invalidOperation();
        // Costs of one currency are summed before the check: two of 50 are refused at a balance of
        // 80, though each alone would pass.
        money_[cost.currencyType] += cost.amount;
    }
    void add(const DragonSoulCost& cost) {
        const Rarity rarity = cost.rarity();
        int& own = souls_[cost.dragonIndex];
        // `own` is what earlier costs of this bill have claimed. With 20 own souls, a cost of 30
        // takes 20 and leaves 10 to general ones; a further cost of 5 finds none left and raises
        // those to 15.
        const int taken = std::min(cost.amount, inventory().getSpecificSoulItemCount(cost.dragonIndex) - own);
        own += taken;
        generalSouls_[rarity] += cost.amount - taken;
    }

    OrderedMap<CurrencyType, BigInt> money_;
    OrderedMap<int, int> souls_;  // by dragon
    OrderedMap<Rarity, int> generalSouls_;
};

}  // namespace

std::string CurrencyCost::toString() const {
    // These two are written out in full, the others in the display form for big numbers.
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
            // A count that is no number or is negative leaves the switch and ends in the
            // FormatError below.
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

bool CostHandler::hasEnough(const Costs& price) {
    bool enough = false;
    // If the bill can't be made up, `enough` stays false, so a broken price counts as one that
    // can't be paid.
    engine::guarded(nullptr, [&] { enough = !Bill(price).check().hasException(); });
    return enough;
}

Validation<bool> CostHandler::purchase(const Costs& price, const std::function<Validation<bool>()>& give) {
    return [&]() -> Validation<bool> {
        // One Bill serves the check, the payment and the refund, so all three agree on the
        // amounts.
        const Bill bill(price);
        const auto enough = bill.check();
        if (enough.hasException()) return enough;
        bill.pay();
        // A throwing `give` has to become a failed result here; if the exception went on, the
        // refund below would be skipped.
        const Validation<bool> given(give);
        if (given.hasException()) bill.payBack();
        return given;
    };
}

Validation<bool> CostHandler::purchase(const CurrencyCost& price, const std::function<Validation<bool>()>& give) {
    return purchase(Costs{std::make_shared<CurrencyCost>(price)}, give);
}

Validation<bool> CostHandler::consume(const Costs& price) {
    return purchase(price, [] { return true; });
}

}  // namespace Kelmar::inline Hoardkeep
