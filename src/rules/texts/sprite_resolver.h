/*
 * Offers the sprite names of rewards, items, products and platforms as static functions without
 * state. Overloads of getSpriteName serve callers that hold a reward or an item, while functions
 * such as getChestSpriteName take the bare values. The types are only declared ahead, so that this
 * header need not include their definitions.
 */
#pragma once

#include <string>

#include "core/big_int.h"

namespace Kelmar {
// Declared in Kelmar itself, because the same line inside Hoardkeep would declare a different
// type.
enum class UserPlatform;
}

namespace Kelmar::inline Hoardkeep {

// A scoped enum declared ahead is a complete type over int and can be passed by value. Its
// definition must keep that underlying type.
enum class BoostType;
enum class ChestTier;
enum class DailyRewardType;
enum class SoulType;
// These stay incomplete here, so a function that reads their fields needs its body in the source
// file.
struct BoostItem;
struct BoostReward;
struct ChestReward;
struct CurrencyReward;
struct DailyRewardReward;
struct DragonSoulItem;
struct DragonSoulReward;
struct InstantCashItem;
struct InstantCashReward;
struct NonConsumableReward;
struct SubscriptionReward;

// The one place that knows under which name the picture of a thing is found, so that it looks the same everywhere.
struct SpriteResolver {
    static std::string getSpriteName(const CurrencyReward& reward);
    static std::string getSpriteName(const BoostReward& reward);
    static std::string getSpriteName(const BoostItem& item);
    // The parameter only selects the overload, which is why the body can stand here.
    static std::string getSpriteName(const InstantCashReward&) { return "item_instantCash"; }
    static std::string getSpriteName(const InstantCashItem&) { return "item_instantCash"; }
    static std::string getSpriteName(const ChestReward& reward);
    static std::string getSpriteName(const DragonSoulReward& reward);
    static std::string getSpriteName(const DragonSoulItem& item);

    static std::string getHardCurrencySpriteName(const TorqEngine::BigInt& amount);  // a bigger heap for more
    static std::string getChestSpriteName(ChestTier tier);
    // The index is not read for General.
    static std::string getDragonSoulSpriteName(SoulType type, int index);
    static std::string getBoostSpriteName(int multiplier, BoostType type);

    // What such a thing lies on.
    static std::string getBoostFrameSpriteName(int multiplier, BoostType type);
    static std::string getFrameSpriteName(const BoostItem& item);
    static std::string getFrameSpriteName(const InstantCashItem&) { return "bg_boost_x10"; }

    // For lists of what a product contains.
    static std::string getSmallSpriteName(const NonConsumableReward& reward);
    static std::string getSmallSpriteName(const DailyRewardReward& reward);
    static std::string getSmallSpriteName(const SubscriptionReward& reward);

    static std::string getBannerSpriteName(const std::string& productId) { return "banner_" + productId; }
    static std::string getBannerSpriteName(DailyRewardType type);
    static std::string getPlatformSpriteName(UserPlatform platform);
    static std::string getBundleSpriteName(const std::string& productId) { return "bundle_bg_" + productId; }
};

}  // namespace Kelmar::inline Hoardkeep
