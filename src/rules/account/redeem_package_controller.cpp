/*
 * Posts a redeem code with the user's id to the coupon service of the current service mode, and
 * turns the answer into a list of rewards or a failure.
 */
#include "rules/account/redeem_package_controller.h"

#include "core/localized_exception.h"
#include "engine/preferences.h"
#include "host/web_request_client.h"

namespace Kelmar::inline Hoardkeep {

std::string ServiceEndpoint::getEndpoint(ServiceMode mode) {
    switch (mode) {
        case ServiceMode::Development:
            return engine::Settings::get("coupon.development");
        case ServiceMode::Production:
            return engine::Settings::get("coupon.production");
    }
    // Reached by a mode without a case above. It is thrown straight at the caller of
    // redeemPackage, because no future exists yet at that point.
    throw NotSupportedError("Unsupported Service Mode: " + toText(mode));
}

Ref<Future<std::vector<std::string>>> RedeemPackageController::redeemPackage(const std::string& redeemCode,
                                                                             const std::string& userId) const {
    using namespace TorqStage;
    using Coupon = RedeemPackageProtocol::CouponPackageRecord;
    return WebRequestClient::instance()
        ->makeRequest<Coupon>(HTTPRequest::POST,
                              ServiceEndpoint::getEndpoint(GameRun::instance()->serviceMode) + "/redeemPackage",
                              RedeemPackageProtocol::RedeemPackageRequest{redeemCode, userId})
        ->flatmap(attempt([](const Coupon& coupon) {
            // An answer without rewards means the code is not valid, so whoever gets a list can
            // count on at least one entry.
            if (coupon.rewards.empty()) throw LocalizedException("Exception_Redeem_CodeInvalid");
            return coupon.rewards;
        }));
}

}  // namespace Kelmar::inline Hoardkeep
