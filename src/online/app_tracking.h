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
    virtual int authorizationStatus() const { return NotDetermined; }  // without asking
    virtual bool mustAsk() const { return false; }                     // before the advertising identifier is told
    virtual std::string advertisingId() const { return {}; }
};

class TorqAppTracking {
public:
    static ConsentState getConsentState(int status);
    static Ref<Future<ConsentState>> requestAuthorization();  // whoever asks meanwhile shares the question
    static ConsentState getAuthorizationStatus() {
        return getConsentState(Service<IAppTracking>::get().authorizationStatus());
    }
    static bool isNeedToRequestIDFA() { return Service<IAppTracking>::get().mustAsk(); }
    static std::string getIDFA() { return Service<IAppTracking>::get().advertisingId(); }
};

// Remembers the player's answer for as long as the program runs.
class TorqMobileUtil final : public Object {
public:
    static const Ref<TorqMobileUtil>& instance() { return singleton<TorqMobileUtil>(); }

    // Asks only while the answer is unknown.
    Ref<Future<ConsentState>> requestAppTrackingConsent();
    // Runs before the device asks, to explain what it is about.
    void setAppTrackingPreRequestAction(Function<Ref<Future<bool>>> action) { preRequest_ = std::move(action); }

    ConsentState appTrackingConsent = ConsentState::NotApplicable;

private:
    Function<Ref<Future<bool>>> preRequest_;
};

}  // namespace Kelmar
