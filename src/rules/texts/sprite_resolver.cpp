/*
 * Maps rewards, items and enum values to the names of their sprites. The overloads for boosts,
 * chests and souls pick out the deciding fields and pass them to a shared function, so a reward
 * and an item of the same kind look alike. Names are joined from a prefix and an id or enum text,
 * or chosen by thresholds where an amount or multiplier decides. Whether a sprite of that name
 * exists is not checked here.
 */
#include "rules/texts/sprite_resolver.h"

#include "online/sign_in.h"
#include "rules/goals/daily_reward_controller.h"
#include "rules/items/chest_controller.h"
#include "rules/items/reward.h"
#include "rules/money/boosts.h"
#include "rules/shop/subscription_info.h"

namespace Kelmar::inline Hoardkeep {

std::string SpriteResolver::getSpriteName(const CurrencyReward& reward) {
    // Hard currency alone is drawn by its amount; any other currency has one picture.
    if (reward.currencyType == CurrencyType::HardCurrency) return getHardCurrencySpriteName(reward.amount);
    return "item_currency_" + toText(reward.currencyType);
}

std::string SpriteResolver::getSpriteName(const BoostReward& reward) {
    return getBoostSpriteName(reward.multiplier, BoostType::Normal);
}

std::string SpriteResolver::getSpriteName(const BoostItem& item) {
    return getBoostSpriteName(item.multiplier(), BoostType::Normal);
}

std::string SpriteResolver::getSpriteName(const ChestReward& reward) { return getChestSpriteName(reward.tier); }

std::string SpriteResolver::getSpriteName(const DragonSoulReward& reward) {
    return getDragonSoulSpriteName(reward.soulType, reward.index);
}

std::string SpriteResolver::getSpriteName(const DragonSoulItem& item) {
    // The cast gives null for a soul that is not specific. Index 0 then fills the gap, and
    // getDragonSoulSpriteName does not read it for General.
    const auto* specific = dynamic_cast<const SpecificDragonSoulItem*>(&item);
    return getDragonSoulSpriteName(item.soulType(), specific ? specific->index : 0);
}

std::string SpriteResolver::getHardCurrencySpriteName(const BigInt& amount) {
    int heap = 1;
    // Each threshold that is reached adds one, since a true comparison counts as 1: 799 gives heap
    // 1, 800 gives 2, 3600 gives 4, and 20000 or more gives 6.
    for (const int least : {800, 1'700, 3'600, 9'500, 20'000}) heap += amount >= least;
    return "item_hardcurrency_" + std::to_string(heap);
}

std::string SpriteResolver::getChestSpriteName(ChestTier tier) { return "item_chest_" + toText(tier); }

std::string SpriteResolver::getDragonSoulSpriteName(SoulType type, int index) {
    if (type == SoulType::General) return "icon_soul_rarity";
    return DragonInfoManager::instance()->get(index, Awaken::Awaken0)->iconName;
}

std::string SpriteResolver::getBoostSpriteName(int multiplier, BoostType type) {
    switch (type) {
        case BoostType::Permanent:
            return multiplier < 4 ? "item_boost_permanent_x2" : "item_boost_permanent_x4";
        case BoostType::AdBoost:
            return multiplier < 100 ? "item_boost_ad" : "item_boost_ad_x100";
        case BoostType::Normal:
            // Tested from the highest down, so that a multiplier between two pictures takes the
            // lower one: 49 gives x10 and 7 gives x5. Anything under 5 gives x2.
            return multiplier >= 50   ? "item_boost_x50"
                   : multiplier >= 10 ? "item_boost_x10"
                   : multiplier >= 5  ? "item_boost_x5"
                                      : "item_boost_x2";
    }
    throw ArgumentError("There is no boost of the type " + toText(type));
}

std::string SpriteResolver::getBoostFrameSpriteName(int multiplier, BoostType type) {
    switch (type) {
        case BoostType::Permanent:
            return "bg_boost_permanent";
        case BoostType::AdBoost:
            return "bg_boost_ad";
        case BoostType::Normal:
            // Frames stop at x10, so a boost of 50 has a picture of its own but lies on the x10
            // frame.
            return multiplier >= 10 ? "bg_boost_x10" : multiplier >= 5 ? "bg_boost_x5" : "bg_boost_x2";
    }
    throw ArgumentError("There is no boost of the type " + toText(type));
}

std::string SpriteResolver::getFrameSpriteName(const BoostItem& item) {
    return getBoostFrameSpriteName(item.multiplier(), BoostType::Normal);
}

std::string SpriteResolver::getSmallSpriteName(const NonConsumableReward& reward) { return "icon_" + reward.id; }

std::string SpriteResolver::getSmallSpriteName(const DailyRewardReward& reward) {
    return "icon_DailyReward_" + toText(reward.dailyRewardType);
}

std::string SpriteResolver::getSmallSpriteName(const SubscriptionReward& reward) {
    return "icon_Subscription_" + toText(reward.subscriptionType);
}

std::string SpriteResolver::getBannerSpriteName(DailyRewardType type) { return "banner_DailyReward_" + toText(type); }

std::string SpriteResolver::getPlatformSpriteName(UserPlatform platform) {
    std::string name = toText(platform);
    // Lowers ASCII capitals by the fixed distance of 32 ('A' is 65, 'a' is 97), so the result does
    // not depend on the locale.
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter + 32);
    return "icon_platform_" + name;
}

}  // namespace Kelmar::inline Hoardkeep
