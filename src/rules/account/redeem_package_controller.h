#pragma once

#include "core/process_wide.h"
#include "futures/future.h"
#include "rules/flow/game_run.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Where the coupon service is: one for players and one for whoever makes the game. Empty when there is none.
struct ServiceEndpoint {
    static std::string getEndpoint(ServiceMode mode);
};

// What the service is sent, and what it answers with.
struct RedeemPackageProtocol {
    struct RedeemPackageRequest {
        std::string redeemCode, userId;
    };
    struct CouponPackageRecord {
        std::string redeemCode;
        bool reusable = false;
        std::vector<std::string> rewards;
    };
};
BOOST_DESCRIBE_STRUCT(RedeemPackageProtocol::RedeemPackageRequest, (), (redeemCode, userId))
BOOST_DESCRIBE_STRUCT(RedeemPackageProtocol::CouponPackageRecord, (), (redeemCode, reusable, rewards))

// Asks the coupon service what a code is worth. It alone knows which codes are used up.
class RedeemPackageController final : public Object {
public:
    static const Ref<RedeemPackageController>& instance() { return singleton<RedeemPackageController>(); }
    // The rewards, as texts.
    Ref<Future<std::vector<std::string>>> redeemPackage(const std::string& redeemCode, const std::string& userId) const;
};

}  // namespace Kelmar::inline Hoardkeep
