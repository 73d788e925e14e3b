#include "online/app_tracking.h"

namespace Kelmar {

Ref<Future<ConsentState>> TorqMobileUtil::requestAppTrackingConsent() {
    if (appTrackingConsent != ConsentState::Unknown) return Future<>::success(ConsentState(appTrackingConsent));
    if (asked_ && !asked_->isCompleted()) return asked_;
    const auto explained = preRequest_ ? preRequest_() : Future<>::success(true);
    asked_ = explained->flatmap([this](bool) {
        return Service<IAppTracking>::get().requestAuthorization()->map([this](IAppTracking::Status status) {
            return appTrackingConsent = static_cast<ConsentState>(3 - static_cast<int>(status));
        });
    });
    return asked_;
}

}  // namespace Kelmar
