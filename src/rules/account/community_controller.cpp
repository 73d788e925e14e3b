#include "rules/account/community_controller.h"

#include "engine/log.h"
#include "rules/account/play_fab_controller.h"
#include "rules/save/profile_data.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;

constexpr char REFERRER[] = "referrer";
constexpr float FRIENDS_TO_DOUBLE = 20;

struct RedeemReferral {
    std::string referralCode;
};
BOOST_DESCRIBE_STRUCT(RedeemReferral, (), (referralCode))

// What the backend refuses with.
enum Refusal { AlreadyReferred = 1002, NoReferrer = 1003, Unexpected = 9999 };

}  // namespace

void CommunityController::init() {
    loginReg_ =
        PlayFabController::instance()->onLoginEvent.register_([this](const TorqLoginResult& login) { onLogin(login); });
    conversionDataReg_ = TorqAppsFlyer::instance()->onReceivedConversionData.register_(
        [this](const Validation<Texts>& conversionData) { onReceivedConversionData(conversionData); });
}

float CommunityController::getReferralMultiplier() const {
    return 1 + static_cast<float>(record_->getValue().referralCount) / FRIENDS_TO_DOUBLE;
}

void CommunityController::onLogin(const TorqLoginResult& login) {
    CommunityRecord counted = record_->getValue();
    const int before = std::exchange(counted.referralCount, login.referralCount);
    record_->setValue(counted);
    if (before != login.referralCount) AdjustedEggRowInfo::clear();
    redeemReferral();
}

void CommunityController::onReceivedConversionData(const Validation<Texts>& conversionData) {
    if (conversionData.hasException()) return Log::error(conversionData.exception().message());
    const std::string* referrer = conversionData.value().find(REFERRER);
    if (!referrer || record_->getValue().referred) return;
    if (referrer->empty()) return Log::error("Missing PlayfabID - Please check CloudScript.");
    referrerID_ = *referrer;
    if (PlayFabController::instance()->activeClient().isLoggedIn()) redeemReferral();
}

// One attempt for each time that the invitation is told. A refusal that will never change settles it, too.
void CommunityController::redeemReferral() {
    const std::string referrer = std::exchange(referrerID_, {});
    if (referrer.empty() || record_->getValue().referred) return;
    const auto redeemed =
        PlayFabController::instance()->executeCloudScript<std::string>("redeemReferral", RedeemReferral{referrer});
    redeemed->onSuccess([this](const std::string&) { claimReferral(); });
    redeemed->onFailure([this, referrer](const Exception& error) {
        const auto* refusal = error.as<PlayFabWebException>();
        const int code = refusal ? refusal->errorCode : 0;
        if (code == AlreadyReferred || code == NoReferrer) return claimReferral();
        if (code == Unexpected) Log::error("CloudScriptRedeemReferralError: " + referrer);
        Log::exception(error);
    });
}

void CommunityController::claimReferral() {
    CommunityRecord settled = record_->getValue();
    settled.referred = true;
    record_->setValue(settled);
}

void CommunityController::saveCommunityDataToLocal(ProfileData& profile) const {
    profile.CommunityRecord = record_->getValue();
}

void CommunityController::loadCommunityDataFromLocal(const ProfileData& profile) {
    record_->setValue(profile.CommunityRecord);
}

}  // namespace Kelmar::inline Hoardkeep
