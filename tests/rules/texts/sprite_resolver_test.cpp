/*
 * Pins down which sprite stands for a reward or a boost, mostly at the amounts and multipliers
 * where one picture gives way to the next.
 */
#include "rules/texts/sprite_resolver.h"

#include <gtest/gtest.h>

#include "rules/items/reward.h"
#include "rules/money/boosts.h"

using namespace Kelmar;

TEST(Sprites, GrowWithWhatTheyStandFor) {
    // The steps at 800, 3600 and 20000 are held from both sides, as 799 still gives heap 1 and 800
    // gives heap 2. A negative amount falls back to the smallest heap.
    const std::pair<int, int> heaps[] = {{-1, 1},    {799, 1},   {800, 2},    {1'700, 3}, {3'599, 3},
                                         {3'600, 4}, {9'500, 5}, {19'999, 5}, {20'000, 6}};
    for (const auto& [amount, heap] : heaps)
        EXPECT_EQ(SpriteResolver::getSpriteName(CurrencyReward(CurrencyType::HardCurrency, amount)),
                  "item_hardcurrency_" + std::to_string(heap));
    // The amount that makes the largest heap of hard currency changes nothing here: Soft1 has a
    // name without a heap number.
    EXPECT_EQ(SpriteResolver::getSpriteName(CurrencyReward(CurrencyType::Soft1, 20'000)), "item_currency_Soft1");

    // Sprite and frame don't change at the same multipliers: a normal boost of 50 has its own
    // sprite but shares the frame of 10.
    const std::tuple<BoostType, int, const char*, const char*> boosts[] = {
        {BoostType::Normal, 4, "item_boost_x2", "bg_boost_x2"},
        {BoostType::Normal, 5, "item_boost_x5", "bg_boost_x5"},
        {BoostType::Normal, 10, "item_boost_x10", "bg_boost_x10"},
        {BoostType::Normal, 50, "item_boost_x50", "bg_boost_x10"},
        {BoostType::AdBoost, 99, "item_boost_ad", "bg_boost_ad"},
        {BoostType::AdBoost, 100, "item_boost_ad_x100", "bg_boost_ad"},
        {BoostType::Permanent, 3, "item_boost_permanent_x2", "bg_boost_permanent"},
        {BoostType::Permanent, 4, "item_boost_permanent_x4", "bg_boost_permanent"}};
    for (const auto& [type, multiplier, sprite, frame] : boosts) {
        EXPECT_EQ(SpriteResolver::getBoostSpriteName(multiplier, type), sprite);
        EXPECT_EQ(SpriteResolver::getBoostFrameSpriteName(multiplier, type), frame);
    }
}
