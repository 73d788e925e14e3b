/*
 * Counts the friends who followed the player's invitations, which raises what eggs pay, and tells
 * the backend who invited the player. Logins and attribution data may come in either order: the
 * referrer waits in referrerID_ until there is an account, and redeemReferral then takes it out
 * and sends it. record_ holds the count and whether the invitation is settled, and is saved with
 * the profile. Nothing is heard of either event before init has registered for them.
 */
#include "rules/account/community_controller.h"

#include "engine/device.h"
#include "engine/log.h"
#include "engine/web.h"
#include "rules/account/play_fab_controller.h"
#include "rules/flow/shell_service.h"
#include "rules/save/profile_data.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {
namespace {

using engine::Log;

constexpr char REFERRER[] = "referrer";
constexpr int MAX_REFERRAL = 20;  // friends who double the money

struct RedeemReferral {
    std::string referralCode;
};
BOOST_DESCRIBE_STRUCT(RedeemReferral, (), (referralCode))

// What the backend refuses with.
enum Refusal { AlreadyReferred = 1002, NoReferrer = 1003, Unexpected = 9999 };

}  // namespace

float CommunityRecord::referralMultiplier() const {
    // The cast keeps the division from dropping the fraction: 5 friends give 1 + 5 / 20 = 1.25.
    // From 20 friends on it stays at 2.
    return 1 + static_cast<float>(std::min(referralCount, MAX_REFERRAL)) / MAX_REFERRAL;
}

void CommunityController::init() {
    loginReg_ =
        PlayFabController::instance()->onLoginEvent.register_([this](const TorqLoginResult& login) { onLogin(login); });
    conversionDataReg_ = TorqAppsFlyer::instance()->onReceivedConversionData.register_(
        [this](const Validation<Texts>& conversionData) { onReceivedConversionData(conversionData); });
}

void CommunityController::invite() {
    const std::string account = PlayFabController::instance()->activeClient().playFabId;
    if (account.empty()) return void(Service<IPopups>::get().inquireException(LocalizedException::networkError()));
    // A link carries the id of the account it was made for. It is shared again until the next
    // login clears it.
    if (!cachedLink_.empty()) return onInviteLinkGenerated(cachedLink_);
    const auto link = TorqAppsFlyer::instance()->generateInviteLink({{REFERRER, account}});
    link->onSuccess([this](const std::string& made) { onInviteLinkGenerated(made); });
    link->onFailure([](const Exception& error) { Service<IPopups>::get().inquireException(error); });
}

// A device without a window for sharing leaves it to the player.
void CommunityController::onInviteLinkGenerated(const std::string& link) {
    cachedLink_ = link;
    engine::Device::share(link);
    if (!engine::Device::current().mobile)
        Service<IPopups>::get().inquire("ReferralUI_LinkCopied", "OK", ConfirmationType::Notification);
}

Ref<Future<int>> CommunityController::getReferralCount() {
    if (!engine::Web::reachable()) return Future<>::failure<int>(LocalizedException::networkError());
    const auto asked = PlayFabController::instance()->getUserReadOnlyData({PlayFabController::REFERRALS});
    return ConcurrentExtension::tryMap(asked, [this](const Texts& data) {
        const int count = PlayFabController::countReferrals(data);
        // Asking also updates the record, so the count on display and the factor on eggs follow
        // the answer. A failure leaves both as they were.
        setReferralCount(count);
        return count;
    });
}

// Exactly: a factor just below 1.05 would cost a coin of every egg.
BigIntFloat CommunityController::getReferralMultiplier() const {
    // There is no cap here, unlike in referralMultiplier: one friend gives 1.05, and 30 give 2.5.
    return 1 + BigIntFloat(record_->getValue().referralCount) / MAX_REFERRAL;
}

void CommunityController::setReferralCount(int count) {
    CommunityRecord counted = record_->getValue();
    const int before = std::exchange(counted.referralCount, count);
    record_->setValue(counted);
    // Comes after setValue, so that factors worked out anew read the new count. An unchanged
    // count, common at logins, sets nothing off.
    if (before != count) AdjustedFactors::referralsChanged();
}

void CommunityController::onLogin(const TorqLoginResult& login) {
    cachedLink_.clear();
    setReferralCount(login.referralCount);
    // Sends a referrer that arrived before there was an account.
    redeemReferral();
}

void CommunityController::onReceivedConversionData(const Validation<Texts>& conversionData) {
    if (conversionData.hasException()) return Log::error(conversionData.exception().message());
    const std::string* referrer = conversionData.value().find(REFERRER);
    if (!referrer || record_->getValue().referred) return;
    // An empty id is only logged, because an empty referrerID_ means that nothing waits to be
    // sent.
    if (referrer->empty()) return Log::error("Missing PlayfabID - Please check CloudScript.");
    referrerID_ = *referrer;
    if (PlayFabController::instance()->activeClient().isLoggedIn()) redeemReferral();
}

// One attempt for each time that the invitation is told. A refusal that will never change settles it, too.
void CommunityController::redeemReferral() {
    // Taken out before the request, so a login while it is under way doesn't send it twice. After
    // an error that settles nothing, it is gone until the conversion data comes again.
    const std::string referrer = std::exchange(referrerID_, {});
    if (referrer.empty() || record_->getValue().referred) return;
    const auto redeemed =
        PlayFabController::instance()->executeCloudScript<std::string>("redeemReferral", RedeemReferral{referrer});
    redeemed->onSuccess([this](const std::string&) { claimReferral(); });
    redeemed->onFailure([this, referrer](const Exception& error) {
        const auto* refusal = error.as<PlayFabWebException>();
        // Errors of another type, which carry no code of the backend, become 0. They are logged
        // and leave referred as it was.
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
    // The referred flag comes from the profile in either case; only the count may be kept. With 3
    // in the profile and 5 from the login, 5 stays.
    CommunityRecord record = profile.CommunityRecord;
    // The backend has told it since that was saved.
    if (PlayFabController::instance()->activeClient().isLoggedIn())
        record.referralCount = record_->getValue().referralCount;
    record_->setValue(record);
}

}  // namespace Kelmar::inline Hoardkeep
