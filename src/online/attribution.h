#pragma once

#include "core/localized_exception.h"
#include "core/ordered_map.h"
#include "core/process_wide.h"
#include "events/smart_event.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

// The service that knows how a player has come to the game. Whoever implements it answers in a later frame, on the main
// thread. Until there is one, nobody was invited.
class IAttribution : public Object {
public:
    using Texts = OrderedMap<std::string, std::string>;
    struct Start {
        std::string devKey, appID, onelinkID;
        bool isDebug = false;
        Procedure<Validation<Texts>> onConversionData;  // may come more than once
    };
    virtual void start(const Start&) {}
    virtual std::string installId() const { return {}; }
    virtual void sendEvent(const std::string& /*name*/, const Texts& /*values*/) {}
    virtual Ref<Future<std::string>> generateInviteLink(const Texts& /*parameters*/) {
        return Future<>::failure<std::string>("There is no attribution");
    }
};

// Invitations: the links that players send, and what is known of the link that has led to this installation.
class TorqAppsFlyer final : public Object {
public:
    using Texts = IAttribution::Texts;

    struct TorqAppsFlyerException final : LocalizedException {
        explicit TorqAppsFlyerException(const std::string& code) : LocalizedException("Exception_AppsFlyer_" + code) {}
    };

    static const Ref<TorqAppsFlyer>& instance() { return singleton<TorqAppsFlyer>(); }

    void init(const std::string& devKey, const std::string& appID, const std::string& onelinkID, bool isDebug);
    std::string appsFlyerID() const;  // empty before `init`
    void sendEvent(const std::string& eventName, const Texts& eventValues);
    // One at a time.
    Ref<Future<std::string>> generateInviteLink(const Texts& parameters);

    // What a service may tell besides. The game makes nothing of it yet.
    static void onAppOpenAttribution(const std::string& attributionData);
    static void onAppOpenAttributionFailure(const std::string& error);
    static void onOpenStoreLinkGenerated(const std::string& link);

private:
    bool initialized_ = false;
    Ref<Future<std::string>> inviteLink_;
    SmartEvent<Validation<Texts>> onReceivedConversionData_{this};

public:
    Event<Validation<Texts>>& onReceivedConversionData = onReceivedConversionData_;
};

// Stands in for the service: invite links are texts that name the inviter, and the setting `referrer` says who has
// invited this player.
class LocalAttribution final : public IAttribution {
public:
    void start(const Start& start) override;
    std::string installId() const override;
    Ref<Future<std::string>> generateInviteLink(const Texts& parameters) override;
};

}  // namespace Kelmar
