/*
 * Describes, encodes, decodes and hands out rewards. Each reward class writes itself as a command
 * text and leaves the giving to the controller in charge of such goods. `RewardDispatcher` goes
 * from text back to object by the position of the arguments, so `encode` and `decodeReward` must
 * agree on the order of the fields. Dispatching gives a reward first and queues its receipt once
 * that has succeeded. Whether a reward may be given at all is a separate question, `isValid`,
 * which the dispatch functions don't ask.
 */
#include "rules/items/reward.h"

#include "core/extensions/enum_extension.h"
#include "core/extensions/string_extension_methods.h"
#include "core/format_text.h"
#include "core/localized_exception.h"
#include "core/parse.h"
#include "futures/concurrent_extension.h"
#include "online/server_controller.h"
#include "rules/flow/receipt_service.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/info_util.h"
#include "rules/money/user_profile_controller.h"
#include "rules/shop/shop_controller.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

// Joins the fields in the order given, with commas and no spaces. A boost with multiplier 2,
// duration 3600 and amount 1 becomes `Boost(2,3600,1)`.
template <class... Field>
std::string command(RewardType type, const Field&... fields) {
    return toText(type) + "(" + StringExtensionMethods::join(std::vector<std::string>{toText(fields)...}, ",") + ")";
}

template <class Amount>
std::string withAmount(const std::string& title, const Amount& amount) {
    return formatText(LocalizationKey("Item_Amount").localized(), title, amount);
}

std::string shownAmount(const CurrencyReward& reward) {
    return reward.currencyType == CurrencyType::HardCurrency ? toText(reward.amount)
                                                             : BigIntHelper::toDisplayString(reward.amount);
}
std::string days(int count) {
    return formatText(LocalizationInfoManager::instance()->getTimerFormatString("Dd"), count);
}

// What was added to the inventory is of no interest here.
Validation<bool> done(const auto& added) {
    // Swaps what was added for true, so that the different results of the inventory fit the one
    // type that `give` returns.
    return ConcurrentExtension::map(added, [](const auto&) { return true; });
}
InventoryController& inventory() { return *InventoryController::instance(); }

int number(const std::string& text) {
    // Tests whether there is a value, not the value itself, so a text of "0" is accepted.
    if (const auto value = parseInt(text)) return *value;
    throw FormatError("This is no number: \"" + text + "\"");
}

// A member of E by its exact name.
template <class E>
E member(const std::string& name) {
    E value{};
    if (!EnumExtension::tryParse(name, value)) throw ArgumentError("There is no " + typeName(typeid(E)) + " " + name);
    return value;
}

}  // namespace

std::string CurrencyReward::localizedDescription() const { return withAmount(localizedTitle(), shownAmount(*this)); }
std::string CurrencyReward::localizedSpriteText() const {
    return CurrencyHelper::setRichSpritePrefix(currencyType, shownAmount(*this));
}
// Writes the amount itself, not `shownAmount`, so the encoded text doesn't depend on how amounts
// are displayed.
std::string CurrencyReward::encode() const { return command(type(), currencyType, amount); }
std::string CurrencyReward::amountText() const { return "x" + shownAmount(*this); }
Validation<bool> CurrencyReward::give() const { return UserProfileController::instance()->addMoney(*this); }

std::string CharacterReward::encode() const { return command(type(), characterType, id); }
std::string CharacterReward::spriteName() const { return characterInfo(characterType, id)->iconName; }
bool CharacterReward::isWorthSomething() const { return characterInfo(characterType, id) != nullptr; }
Validation<bool> CharacterReward::give() const { return done(inventory().addCharacterItem(id, characterType)); }

std::string BoostReward::encode() const { return command(type(), multiplier, duration, amount); }
Validation<bool> BoostReward::give() const { return done(inventory().addBoost(multiplier, duration, amount)); }

std::string InstantCashReward::encode() const { return command(type(), duration, amount); }
Validation<bool> InstantCashReward::give() const { return done(inventory().addInstantCash(duration, amount)); }

std::string DragonSoulReward::localizedDescription() const { return withAmount(localizedTitle(), amount); }
std::string DragonSoulReward::encode() const { return command(type(), soulType, index, amount); }
bool DragonSoulReward::isWorthSomething() const {
    // The amount comes first, so a reward of no souls is settled without a look at the dragon
    // table. For general souls the range check tests `index` itself.
    return amount > 0 && rarity() >= 1 && rarity() <= static_cast<int>(Rarity::rarity6);
}
Validation<bool> DragonSoulReward::give() const {
    return soulType == SoulType::General ? done(inventory().addGeneralDragonSoul(static_cast<Rarity>(index), amount))
                                         : done(inventory().addSpecificDragonSoul(index, amount));
}
// `index` has two meanings. For general souls it is the rarity, so index 3 means rarity 3. For
// specific souls it names a dragon, so index 3 means whatever rarity the row of dragon 3 has at
// `Awaken0`.
int DragonSoulReward::rarity() const {
    return soulType == SoulType::General ? index : DragonInfoManager::instance()->get(index, Awaken::Awaken0)->rarity;
}

std::string ChestReward::localizedDescription() const { return withAmount(localizedTitle(), amount); }
std::string ChestReward::encode() const { return command(type(), tier, amount); }
Validation<bool> ChestReward::give() const {
    // The chests are added inside the callable from which the result is built. It captures `this`,
    // so the reward has to be alive when it runs; `dispatch` holds a reference while it asks for
    // the outcome.
    return [this] {
        ChestController::instance()->addChest(tier, amount);
        return true;
    };
}

std::string SubscriptionReward::encode() const { return command(type(), subscriptionType, duration); }
std::string SubscriptionReward::amountText() const { return days(duration); }
// Not valid while a subscription of the same type is running.
bool SubscriptionReward::isValid() const { return !ShopController::instance()->isSubscribing(subscriptionType); }
Validation<bool> SubscriptionReward::give() const { return ShopController::instance()->giveSubscription(*this); }

std::string DailyRewardReward::encode() const { return command(type(), dailyRewardType, quota); }
std::string DailyRewardReward::amountText() const { return days(quota); }
Validation<bool> DailyRewardReward::give() const {
    return DailyRewardController::instance()->addDailyRewardQuota(*this);
}

std::string NonConsumableReward::encode() const { return command(type(), id); }
bool NonConsumableReward::isWorthSomething() const { return ProductInfoManager::instance()->containsKey(id); }
// A count of 1 already rules it out, so whoever asks first won't give the same product twice.
bool NonConsumableReward::isValid() const { return ShopController::instance()->getProductPurchasedCount(id) < 1; }
Validation<bool> NonConsumableReward::give() const { return ShopController::instance()->giveNonConsumable(*this); }

Ref<const IReward> RewardDispatcher::decodeReward(const std::string& text) {
    std::vector<std::string> arguments;
    const auto type = InfoUtil::parseCommand<RewardType>(text, arguments);
    return decodeReward(type, arguments);
}

Ref<const IReward> RewardDispatcher::decodeReward(RewardType type, const std::vector<std::string>& arguments) {
    // Checks the bounds at each access, so a command with too few arguments throws instead of
    // reading past the end. Arguments beyond those that a case asks for are ignored.
    const auto at = [&arguments](std::size_t i) { return i < arguments.size() ? arguments[i] : throw IndexError(); };
    // Boosts and instant cash have their durations decoded as times. Those of subscriptions are
    // plain numbers, which `amountText` shows as days.
    const auto seconds = [&at](std::size_t i) { return TimeResolver::decodeTime(at(i)); };
    switch (type) {
        case RewardType::Currency:
            return std::make_shared<CurrencyReward>(member<CurrencyType>(at(0)), InfoUtil::parseAmount(at(1)));
        case RewardType::Character:
            return std::make_shared<CharacterReward>(member<CharacterType>(at(0)), at(1));
        case RewardType::Boost:
            return std::make_shared<BoostReward>(number(at(0)), seconds(1), number(at(2)));
        case RewardType::InstantCash:
            return std::make_shared<InstantCashReward>(seconds(0), number(at(1)));
        case RewardType::DragonSoul:
            return std::make_shared<DragonSoulReward>(member<SoulType>(at(0)), number(at(1)), number(at(2)));
        case RewardType::Chest:
            return std::make_shared<ChestReward>(member<ChestTier>(at(0)), number(at(1)));
        case RewardType::Subscription:
            return std::make_shared<SubscriptionReward>(member<SubscriptionType>(at(0)), number(at(1)));
        case RewardType::DailyReward:
            return std::make_shared<DailyRewardReward>(member<DailyRewardType>(at(0)), number(at(1)));
        case RewardType::NonConsumable:
            return std::make_shared<NonConsumableReward>(at(0));
    }
    // Reached by a type that has no case above, so a new kind of reward fails here until it gets
    // one.
    throw ArgumentError("There is no reward " + toText(type));
}

// Keeps the order of the texts. If one can't be decoded, the exception ends the whole call and the
// rewards decoded before it are dropped.
std::vector<Ref<const IReward>> RewardDispatcher::decodeRewards(const std::vector<std::string>& texts) {
    std::vector<Ref<const IReward>> rewards;
    for (const std::string& text : texts) rewards.push_back(decodeReward(text));
    return rewards;
}

// A single invalid reward makes the whole list invalid. An empty list is valid.
bool RewardDispatcher::isValid(const std::vector<Ref<const IReward>>& rewards) {
    return std::all_of(rewards.begin(), rewards.end(), [](const auto& reward) { return reward->isValid(); });
}

Validation<Ref<const IReward>> RewardDispatcher::dispatch(const Ref<const IReward>& reward) {
    const auto given = reward->give();
    // A reward that couldn't be given leaves here with its exception and without a receipt, so the
    // order of these steps matters.
    if (given.hasException()) return given.exception();
    Service<IReceipts>::get().enqueue(reward);
    return reward;
}

Validation<bool> RewardDispatcher::dispatch(const std::vector<Ref<const IReward>>& rewards) {
    std::vector<Validation<Ref<const IReward>>> given;
    // Goes on after a failed reward: the later ones are still tried, and those already given
    // aren't taken back. `batch` then makes one result of them all.
    for (const auto& reward : rewards) given.push_back(dispatch(reward));
    return ConcurrentExtension::batch(given);
}

}  // namespace Kelmar::inline Hoardkeep
