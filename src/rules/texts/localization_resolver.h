#pragma once

#include <string>

#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

enum class ChestTier;
enum class DailyRewardType;
enum class SubscriptionType;
struct BoostReward;
struct InstantCashReward;
struct ProductInfo;

// The names of things that the player can own, and their times, in the player's language.
struct LocalizationResolver {
    static std::string localizeDuration(int seconds);  // in the largest unit that fits
    static std::string localizeDuration(const BoostItem& item) { return localizeDuration(item.duration()); }
    static std::string localizeDuration(const InstantCashItem& item) { return localizeDuration(item.duration); }
    static std::string localizeDuration(const BoostReward& reward);
    static std::string localizeDuration(const InstantCashReward& reward);
    static std::string localizeDate(DateTime moment);  // the player's own day
    static std::string localizeBoost(int multiplier, int duration);
    static std::string localizeInstantCash(int duration);
    static std::string localizedCurrencyType(CurrencyType type);
    static std::string localizedChest(ChestTier tier);
    static std::string localizedSubscription(SubscriptionType type);
    static std::string localizedSubscriptionDescription(SubscriptionType type);
    static std::string localizedDailyReward(DailyRewardType type);
    static std::string localizedDailyRewardDescription(DailyRewardType type);
    static std::string localizedNonConsumable(const std::string& id);
    static std::string localizedNonConsumableDescription(const std::string& id);
    static std::string localizeCharacter(CharacterType type, const std::string& id);
    static std::string localizeDragonSoul(SoulType type, int index);  // of a dragon, or of a rarity
    static std::string localizeTitle(const ProductInfo& product);     // a bundle's own, else that of its content
};

}  // namespace Kelmar::inline Hoardkeep
