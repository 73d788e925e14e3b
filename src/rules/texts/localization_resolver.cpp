/*
 * Turns durations, dates and things that the player can own into text in the current language.
 * Item texts are found by a key built from a prefix and an id or the text of an enum value, while
 * characters bring their own displayName. Patterns with gaps go through filled, which looks up the
 * text and puts the arguments in. Nothing is stored here, so a text fetched before a change of
 * language has to be asked for again.
 */
#include "rules/texts/localization_resolver.h"

#include <fmt/format.h>

#include "core/format_text.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/shop/subscription_info.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {
namespace {

std::string text(const std::string& key) { return LocalizationInfoManager::instance()->getString(key); }
template <class... A>
std::string filled(const std::string& key, const A&... arguments) {
    return formatText(text(key), arguments...);
}

}  // namespace

std::string LocalizationResolver::localizeDuration(int seconds) {
    // getTimerFormatString puts its own prefix before the name, so "Hh" reads the text
    // TimerFormat_Hh.
    const auto fill = [](const char* format, int number) {
        return formatText(LocalizationInfoManager::instance()->getTimerFormatString(format), number);
    };
    // Units are tried from the largest down, and integer division drops the rest: 90000 seconds
    // give 1 with "Dd", 7199 give 1 with "Hh". Zero and negative numbers fall through to seconds.
    if (seconds >= 86400) return fill("Dd", seconds / 86400);
    if (seconds >= 3600) return fill("Hh", seconds / 3600);
    if (seconds >= 60) return fill("Mm", seconds / 60);
    return fill("Ss", seconds);
}

std::string LocalizationResolver::localizeDuration(const BoostReward& reward) {
    return localizeDuration(reward.duration);
}
std::string LocalizationResolver::localizeDuration(const InstantCashReward& reward) {
    return localizeDuration(reward.duration);
}

std::string LocalizationResolver::localizeDate(DateTime moment) {
    // Converted first, since a moment near midnight can belong to another date in local time.
    // Month and day are then padded to two digits, so 5 March gives "03" and "05".
    const DateTime day = TimeZone::local(moment);
    return filled("DateFormat", day.year(), fmt::format("{:02}", day.month()), fmt::format("{:02}", day.day()));
}

std::string LocalizationResolver::localizeBoost(int multiplier, int duration) {
    return filled("Item_Boost", multiplier, localizeDuration(duration));
}
std::string LocalizationResolver::localizeInstantCash(int duration) {
    return filled("Item_InstantCash", localizeDuration(duration));
}
std::string LocalizationResolver::localizedCurrencyType(CurrencyType type) {
    return text("Item_Currency_" + toText(type));
}
std::string LocalizationResolver::localizedChest(ChestTier tier) { return text("Item_Chest_" + toText(tier)); }
std::string LocalizationResolver::localizedSubscription(SubscriptionType type) {
    return text("Item_Subscription_" + toText(type));
}
std::string LocalizationResolver::localizedSubscriptionDescription(SubscriptionType type) {
    return text("Item_Subscription_" + toText(type) + "_Description");
}
std::string LocalizationResolver::localizedDailyReward(DailyRewardType type) {
    return text("Item_DailyReward_" + toText(type));
}
std::string LocalizationResolver::localizedDailyRewardDescription(DailyRewardType type) {
    return text("Item_DailyReward_" + toText(type) + "_Description");
}
std::string LocalizationResolver::localizedNonConsumable(const std::string& id) { return text("Item_" + id); }
std::string LocalizationResolver::localizedNonConsumableDescription(const std::string& id) {
    return text("Item_" + id + "_Description");
}

std::string LocalizationResolver::localizeCharacter(CharacterType type, const std::string& id) {
    return characterInfo(type, id)->displayName.localized();
}

// For a specific soul the index finds the dragon, whose name at Awaken0 is set into the text; for
// a general one it is part of the key.
std::string LocalizationResolver::localizeDragonSoul(SoulType type, int index) {
    switch (type) {
        case SoulType::General:
            return text("Item_DragonSoul_General_" + toText(index));
        case SoulType::Specific:
            return filled("Item_DragonSoul_Specific",
                          DragonInfoManager::instance()->get(index, Awaken::Awaken0)->displayName.localized());
    }
    throw ArgumentError("No soul is " + toText(type));
}

std::string LocalizationResolver::localizeTitle(const ProductInfo& product) {
    // A product that is no bundle needs at least one reward, since the first one names it.
    return product.isBundle() ? localizedNonConsumable(product.productId)
                              : product.getRewards().at(0)->localizedTitle();
}

}  // namespace Kelmar::inline Hoardkeep
