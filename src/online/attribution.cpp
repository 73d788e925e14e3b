/*
 * Passes invitations and conversion data between the game and the installed attribution service,
 * and holds a local service that needs none outside. TorqAppsFlyer has to be initialised first:
 * until then it has no id, drops events and refuses links. Conversion data comes back through the
 * callback given to start() and is fired as an event. LocalAttribution answers through
 * OutsideWorld and fails while the network is out of reach.
 */
#include "online/attribution.h"

#include "core/service.h"
#include "engine/log.h"
#include "engine/preferences.h"
#include "engine/web.h"
#include "online/outside_world.h"

namespace Kelmar {

using engine::Log;

void TorqAppsFlyer::init(const std::string& devKey, const std::string& appID, const std::string& onelinkID,
                         bool isDebug) {
    // A repeated call is warned about but still starts the service again with the new values.
    if (initialized_) Log::warning("Multiple init() called on AppsFlyer");
    initialized_ = true;
    Service<IAttribution>::get().start({devKey, appID, onelinkID, isDebug, [this](const Validation<Texts>& data) {
                                            if (data.hasException())
                                                Log::warning("Conversion Data Error: " + data.exception().message());
                                            // Failures are fired too, so listeners have to check
                                            // hasException() before they read the value.
                                            onReceivedConversionData_.fire(data);
                                        }});
}

std::string TorqAppsFlyer::appsFlyerID() const {
    return initialized_ ? Service<IAttribution>::get().installId() : std::string();
}

void TorqAppsFlyer::sendEvent(const std::string& eventName, const Texts& eventValues) {
    // Events sent before init() are dropped, not kept for later.
    if (initialized_) Service<IAttribution>::get().sendEvent(eventName, eventValues);
}

Ref<Future<std::string>> TorqAppsFlyer::generateInviteLink(const Texts& parameters) {
    const auto refuse = [](const char* code) { return Future<>::failure<std::string>(TorqAppsFlyerException(code)); };
    if (!initialized_) return refuse("NotInitialized");
    // Only an unfinished request blocks the next one; after a success or a failure a new link can
    // be made.
    if (inviteLink_ && !inviteLink_->isCompleted()) return refuse("DuplicatedRequest");
    const Promise<std::string> link;
    inviteLink_ = link.future();
    Service<IAttribution>::get()
        .generateInviteLink(parameters)
        ->onComplete([link](const Validation<std::string>& made) {
            // Whatever the service gives as its reason, callers see the one code
            // GenerateLinkFailed.
            made.hasException() ? link.reject(TorqAppsFlyerException("GenerateLinkFailed"))
                                : link.resolve(made.value());
        });
    return link.future();
}

void TorqAppsFlyer::onAppOpenAttribution(const std::string& attributionData) {
    Log::warning("Unhandled onAppOpenAttribution Callback: " + attributionData);
}
void TorqAppsFlyer::onAppOpenAttributionFailure(const std::string& error) {
    Log::warning("Unhandled onAppOpenAttributionFailure Callback: " + error);
}
void TorqAppsFlyer::onOpenStoreLinkGenerated(const std::string& link) {
    Log::warning("Unhandled OpenStoreLinkGenerated Callback: " + link);
}

void LocalAttribution::start(const Start& start) {
    // The callback is copied out of `start`, because init() passes a temporary that is gone when a
    // later answer runs.
    OutsideWorld::instance()->answer([tell = start.onConversionData] {
        if (!engine::Web::reachable()) return tell(Exception(Error("There is no network")));
        Texts data;
        // Without a referrer the data is told empty, which is a success and not an error.
        if (const std::string referrer = engine::Settings::get("referrer"); !referrer.empty())
            data["referrer"] = referrer;
        tell(data);
    });
}

std::string LocalAttribution::installId() const { return "local"; }

Ref<Future<std::string>> LocalAttribution::generateInviteLink(const Texts& parameters) {
    const Promise<std::string> link;
    // Both are captured by value, since the caller's parameters may no longer exist when the
    // answer runs.
    OutsideWorld::instance()->answer([link, parameters] {
        if (!engine::Web::reachable()) return link.reject("There is no network");
        std::string text = "hoardkeep://invite";
        for (const auto& [key, value] : parameters) text += (text.ends_with("invite") ? "?" : "&") + key + "=" + value;
        link.resolve(text);
    });
    return link.future();
}

}  // namespace Kelmar
