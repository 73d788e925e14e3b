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
#include "rules/texts/localization_resolver.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using Texts = LocalizationResolver;

template <class... Field>
std::string command(RewardType type, const Field&... fields) {
    return toText(type) + "(" + StringExtensionMethods::join(std::vector<std::string>{toText(fields)...}, ",") + ")";
}

template <class Amount>
std::string withAmount(const std::string& title, const Amount& amount) {
    return formatText(LocalizationKey("Item_Amount").localized(), title, amount);
}

std::string amountText(const CurrencyReward& reward) {
    return reward.currencyType == CurrencyType::HardCurrency ? toText(reward.amount)
                                                             : BigIntHelper::toDisplayString(reward.amount);
}

int number(const std::string& text) {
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

std::string CurrencyReward::localizedTitle() const { return Texts::localizedCurrencyType(currencyType); }
std::string CurrencyReward::localizedDescription() const { return withAmount(localizedTitle(), amountText(*this)); }
std::string CurrencyReward::localizedSpriteText() const {
    return CurrencyHelper::setRichSpritePrefix(currencyType, amountText(*this));
}
std::string CurrencyReward::encode() const { return command(type(), currencyType, amount); }

std::string CharacterReward::localizedTitle() const { return Texts::localizeCharacter(characterType, id); }
std::string CharacterReward::encode() const { return command(type(), characterType, id); }

std::string BoostReward::localizedTitle() const { return Texts::localizeBoost(multiplier, duration); }
std::string BoostReward::encode() const { return command(type(), multiplier, duration, amount); }

std::string InstantCashReward::localizedTitle() const { return Texts::localizeInstantCash(duration); }
std::string InstantCashReward::encode() const { return command(type(), duration, amount); }

std::string DragonSoulReward::localizedTitle() const { return Texts::localizeDragonSoul(soulType, index); }
std::string DragonSoulReward::localizedDescription() const { return withAmount(localizedTitle(), amount); }
std::string DragonSoulReward::encode() const { return command(type(), soulType, index, amount); }
int DragonSoulReward::rarity() const {
    return soulType == SoulType::General ? index : DragonInfoManager::instance()->get(index, Awaken::Awaken0)->rarity;
}

std::string ChestReward::localizedTitle() const { return Texts::localizedChest(tier); }
std::string ChestReward::localizedDescription() const { return withAmount(localizedTitle(), amount); }
std::string ChestReward::encode() const { return command(type(), tier, amount); }

std::string SubscriptionReward::localizedTitle() const { return Texts::localizedSubscription(subscriptionType); }
std::string SubscriptionReward::localizedDescription() const {
    return Texts::localizedSubscriptionDescription(subscriptionType);
}
std::string SubscriptionReward::encode() const { return command(type(), subscriptionType, duration); }

std::string DailyRewardReward::localizedTitle() const { return Texts::localizedDailyReward(dailyRewardType); }
std::string DailyRewardReward::localizedDescription() const {
    return Texts::localizedDailyRewardDescription(dailyRewardType);
}
std::string DailyRewardReward::encode() const { return command(type(), dailyRewardType, quota); }

std::string NonConsumableReward::localizedTitle() const { return Texts::localizedNonConsumable(id); }
std::string NonConsumableReward::localizedDescription() const { return Texts::localizedNonConsumableDescription(id); }
std::string NonConsumableReward::encode() const { return command(type(), id); }

Ref<const IReward> RewardDispatcher::decodeReward(const std::string& text) {
    std::vector<std::string> arguments;
    const auto type = InfoUtil::parseCommand<RewardType>(text, arguments);
    return decodeReward(type, arguments);
}

Ref<const IReward> RewardDispatcher::decodeReward(RewardType type, const std::vector<std::string>& arguments) {
    const auto at = [&arguments](std::size_t i) { return i < arguments.size() ? arguments[i] : throw IndexError(); };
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
    throw ArgumentError("There is no reward " + toText(type));
}

std::vector<Ref<const IReward>> RewardDispatcher::decodeRewards(const std::vector<std::string>& texts) {
    std::vector<Ref<const IReward>> rewards;
    for (const std::string& text : texts) rewards.push_back(decodeReward(text));
    return rewards;
}

bool RewardDispatcher::isValid(const IReward& reward) {
    const auto& shop = ShopController::instance();
    if (const auto* subscription = dynamic_cast<const SubscriptionReward*>(&reward))
        return !shop->isSubscribing(subscription->subscriptionType);
    if (const auto* product = dynamic_cast<const NonConsumableReward*>(&reward))
        return shop->getProductPurchasedCount(product->id) < 1;
    return true;
}

bool RewardDispatcher::isValid(const std::vector<Ref<const IReward>>& rewards) {
    return std::all_of(rewards.begin(), rewards.end(), [](const auto& reward) { return isValid(*reward); });
}

namespace {

Validation<bool> apply(const IReward& reward) {
    switch (reward.type()) {
        case RewardType::Currency: {
            const auto& money = dynamic_cast<const CurrencyReward&>(reward);
            return UserProfileController::instance()->addMoney(money.currencyType, money.amount);
        }
        case RewardType::Character:
        case RewardType::Boost:
        case RewardType::InstantCash:
        case RewardType::DragonSoul:
            return InventoryController::instance()->dispatchReward(reward);
        case RewardType::Chest:
            return [&] {
                const auto& chest = dynamic_cast<const ChestReward&>(reward);
                ChestController::instance()->addChest(chest.tier, chest.amount);
                return true;
            };
        case RewardType::Subscription:
            return ShopController::instance()->giveSubscription(dynamic_cast<const SubscriptionReward&>(reward));
        case RewardType::DailyReward:
            return DailyRewardController::instance()->addDailyRewardQuota(
                dynamic_cast<const DailyRewardReward&>(reward));
        case RewardType::NonConsumable:
            return ShopController::instance()->giveNonConsumable(dynamic_cast<const NonConsumableReward&>(reward));
    }
    throw ArgumentError("There is no reward " + toText(reward.type()));
}

}  // namespace

Validation<Ref<const IReward>> RewardDispatcher::dispatch(const Ref<const IReward>& reward) {
    const Validation<bool> applied = apply(*reward);
    if (applied.hasException()) return applied.exception();
    Service<IReceipts>::get().enqueue(reward);
    return reward;
}

Validation<bool> RewardDispatcher::dispatch(const std::vector<Ref<const IReward>>& rewards) {
    std::vector<Validation<Ref<const IReward>>> given;
    for (const auto& reward : rewards) given.push_back(dispatch(reward));
    return ConcurrentExtension::batch(given);
}

}  // namespace Kelmar::inline Hoardkeep
