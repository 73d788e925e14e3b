/*
 * Turns the device's numbers into consent states and lets callers share one open question.
 * TorqMobileUtil puts an optional explanation before it and stores the answer.
 */
#include "online/app_tracking.h"

#include "futures/concurrent_extension.h"

namespace Kelmar {

ConsentState TorqAppTracking::getConsentState(int status) {
    if (status < IAppTracking::NotDetermined || status > IAppTracking::Authorized)
        throw ArgumentError("There is no authorisation " + std::to_string(status));
    // The two enums run in opposite order: Authorized 3 gives 0, HasConsent; NotDetermined 0 gives
    // 3, Unknown. Reordering either breaks this.
    return static_cast<ConsentState>(IAppTracking::Authorized - status);
}

Ref<Future<ConsentState>> TorqAppTracking::requestAuthorization() {
    static constinit ProcessWide<Ref<Future<ConsentState>>> asked;
    // A completed question is not reused: the next caller asks the device again.
    if (!*asked || (*asked)->isCompleted())
        *asked = ConcurrentExtension::tryMap(Service<IAppTracking>::get().requestAuthorization(), getConsentState);
    return *asked;
}

Ref<Future<ConsentState>> TorqMobileUtil::requestAppTrackingConsent() {
    if (appTrackingConsent != ConsentState::Unknown) return Future<>::success(ConsentState(appTrackingConsent));
    const auto explained = preRequest_ ? preRequest_() : Future<>::success(true);
    // The explanation's bool is ignored; false leads to the question as well.
    return explained->flatmap([this](bool) {
        return TorqAppTracking::requestAuthorization()->map(
            [this](ConsentState answer) { return appTrackingConsent = answer; });
    });
}

}  // namespace Kelmar
