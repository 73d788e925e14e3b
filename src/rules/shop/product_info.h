#pragma once

#include "host/tables/config_info.h"
#include "rules/items/reward.h"
#include "rules/money/cost_handler.h"

namespace Kelmar::inline Hoardkeep {

// The sections of the shop. What is hidden is sold elsewhere.
enum class ProductCategory {
    Addon,
    Boost,
    Bundles,
    Chest,
    DailyDelivery,
    DailyReward,
    DragonSoul,
    HardCurrency,
    Hidden,
    InstantCash
};
BOOST_DESCRIBE_ENUM(ProductCategory, Addon, Boost, Bundles, Chest, DailyDelivery, DailyReward, DragonSoul, HardCurrency,
                    Hidden, InstantCash)

// What the player can buy, or take when it costs nothing.
struct ProductInfo {
    CostHandler::Costs getCost() const;  // none for a present
    std::string costText() const;        // as buttons show it
    std::vector<Ref<const IReward>> getRewards() const { return RewardDispatcher::decodeRewards(rewards); }
    bool isBundle() const { return rewards.size() > 1; }
    bool isUseful() const;  // not when it is all chests with nothing new in them

    std::string productId;
    std::string cost;
    bool oneTimePurchase = false;  // leaves the shop once it is bought
    std::vector<std::string> rewards;
    ProductCategory category = ProductCategory::Hidden;
};
BOOST_DESCRIBE_STRUCT(ProductInfo, (), (productId, cost, oneTimePurchase, rewards, category))

class ProductInfoManager final
    : public ExcelConfigInfoManager<std::string, Ref<const ProductInfo>, ProductInfoManager> {
public:
    ProductInfoManager();
    std::vector<Ref<const ProductInfo>> ofCategory(ProductCategory category) const;  // in the table's order
};

}  // namespace Kelmar::inline Hoardkeep
