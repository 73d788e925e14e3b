#include "rules/shop/shop_controller.h"

#include "core/localized_exception.h"

namespace Kelmar::inline Hoardkeep {

Validation<bool> ShopController::giveSubscription(const SubscriptionReward&) {
    return LocalizedException::invalidOperation();
}
Validation<bool> ShopController::giveNonConsumable(const NonConsumableReward&) {
    return LocalizedException::invalidOperation();
}

}  // namespace Kelmar::inline Hoardkeep
