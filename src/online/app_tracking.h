#pragma once

#include "core/process_wide.h"
#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

// Whether advertisers may follow the player from one app to the next.
enum class ConsentState { HasConsent, NoConsent, NotApplicable, Unknown };
BOOST_DESCRIBE_ENUM(ConsentState, HasConsent, NoConsent, NotApplicable, Unknown)

// The device's own question about it, answered by the device's numbers. Devices without that question have nothing to
// authorise.
class IAppTracking : public Object {
public:
    enum Status { NotDetermined, Restricted, Denied, Authorized };
    virtual Ref<Future<int>> requestAuthorization() { return Future<>::success(int(Restricted)); }
};

class TorqAppTracking {
public:
    static ConsentState getConsentState(int status);
    static Ref<Future<ConsentState>> requestAuthorization();
};

// Remembers the player's answer for as long as the program runs.
class TorqMobileUtil final : public Object {
public:
    static const Ref<TorqMobileUtil>& instance() { return singleton<TorqMobileUtil>(); }

    // Asks only while the answer is unknown. Whoever asks meanwhile shares the question.
    Ref<Future<ConsentState>> requestAppTrackingConsent();
    // Runs before the device asks, to explain what it is about.
    void setAppTrackingPreRequestAction(Function<Ref<Future<bool>>> action) { preRequest_ = std::move(action); }

    ConsentState appTrackingConsent = ConsentState::NotApplicable;

private:
    Function<Ref<Future<bool>>> preRequest_;
    Ref<Future<ConsentState>> asked_;
};

}  // namespace Kelmar
