/*
 * Decodes a product's cost and rewards, which are stored as text, whenever somebody asks, and
 * picks products by section. An empty cost marks a present throughout.
 */
#include "rules/shop/product_info.h"

#include "core/localized_exception.h"
#include "rules/items/chest_controller.h"

namespace Kelmar::inline Hoardkeep {

CostHandler::Costs ProductInfo::getCost() const {
    return cost.empty() ? CostHandler::Costs() : CostHandler::decodeCosts({cost});
}

std::string ProductInfo::costText() const {
    // The test comes first because a present has no costs, and front() needs one. A price made of
    // several shows only its first.
    return cost.empty() ? LocalizationKey("General_Button_Free").localized() : getCost().front()->toString();
}

bool ProductInfo::isUseful() const {
    // A single reward that is no chest settles it, and a product without rewards is never useful.
    return std::ranges::any_of(getRewards(), [](const Ref<const IReward>& reward) {
        const auto chest = as<const ChestReward>(reward);
        return !chest || ChestController::isWorthOpening(chest->tier);
    });
}

ProductInfoManager::ProductInfoManager() : ExcelConfigInfoManager(&ProductInfo::productId) {}

std::vector<Ref<const ProductInfo>> ProductInfoManager::ofCategory(ProductCategory category) const {
    std::vector<Ref<const ProductInfo>> products;
    std::copy_if(infoList.begin(), infoList.end(), std::back_inserter(products),
                 [category](const auto& product) { return product->category == category; });
    return products;
}

}  // namespace Kelmar::inline Hoardkeep
