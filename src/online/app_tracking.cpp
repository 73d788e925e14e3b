#include "online/app_tracking.h"

#include "futures/concurrent_extension.h"

namespace Kelmar {

ConsentState TorqAppTracking::getConsentState(int status) {
    if (status < IAppTracking::NotDetermined || status > IAppTracking::Authorized)
        throw ArgumentError("There is no authorisation " + std::to_string(status));
    return static_cast<ConsentState>(IAppTracking::Authorized - status);
}

Ref<Future<ConsentState>> TorqAppTracking::requestAuthorization() {
    return ConcurrentExtension::tryMap(Service<IAppTracking>::get().requestAuthorization(), getConsentState);
}

Ref<Future<ConsentState>> TorqMobileUtil::requestAppTrackingConsent() {
    if (appTrackingConsent != ConsentState::Unknown) return Future<>::success(ConsentState(appTrackingConsent));
    if (asked_ && !asked_->isCompleted()) return asked_;
    const auto explained = preRequest_ ? preRequest_() : Future<>::success(true);
    asked_ = explained->flatmap([this](bool) {
        return TorqAppTracking::requestAuthorization()->map(
            [this](ConsentState answer) { return appTrackingConsent = answer; });
    });
    return asked_;
}

}  // namespace Kelmar
