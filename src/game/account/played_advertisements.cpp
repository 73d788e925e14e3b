/*
 * Simulates advertisements by reporting how a film or offer ended through the events of the
 * mediation interface. Each show request goes through `play`, which checks the network and the
 * daily limit, then either fails, ends at once or asks the player in a dialog. The configured
 * ending is read when the request is answered, not when it is made.
 */
#include "game/account/played_advertisements.h"

#include "engine/engine.h"
#include "engine/preferences.h"
#include "engine/web.h"
#include "online/outside_world.h"
#include "online/synchronized_time.h"
#include "online/torq_iron_source.h"

namespace Kelmar::inline Hoardkeep {
namespace {

void fail(SmartEvent<int, std::string>& failed, IronSourceErrorCode code) {
    failed.fire(static_cast<int>(code), "No advertisement: " + enumName(code));
}

}  // namespace

PlayedAdUIPanel::PlayedAdUIPanel() {
    watchedButton_.setLeftClick([this] { answer(true); });
    closedButton_.setLeftClick([this] { answer(false); });
}

Ref<Future<bool>> PlayedAdUIPanel::inquire() {
    return question_.ask(false, [this] { showPanel(); });
}

void PlayedAdUIPanel::answer(bool watched) {
    hidePanel();
    question_.answer(watched);
}

void PlayedAdvertisements::setEnding(Ending ending, int code) {
    chosen_ = ending;
    failure_ = code;
    tellAvailable();
}

void PlayedAdvertisements::setReachable(bool reachable) {
    engine::Web::setReachable(reachable);
    tellAvailable();
}

void PlayedAdvertisements::tellAvailable() {
    // Only availability is announced; losing the network or choosing `none` fires nothing.
    if (!rewardedVideoAvailable()) return;
    onVideoAvailable.fire();
    onOfferwallAvailable.fire();
}

PlayedAdvertisements::Ending PlayedAdvertisements::ending() const {
    // An ending that was set wins over the default, also in headless runs.
    return chosen_.value_or(engine::Engine::options().headless ? Ending::earned : Ending::asked);
}

bool PlayedAdvertisements::rewardedVideoAvailable() const {
    return ending() != Ending::none && engine::Web::reachable();
}

void PlayedAdvertisements::play(const std::string& daily, Failed& failed, const Procedure<bool>& over) {
    const std::string last = "advertisements." + daily, today = toText(SynchronizedTime::startOfDay());
    const auto end = [=](bool watched) {
        // The day is used up only by a film watched to its end; closing it early leaves another
        // try. An empty `daily` is never recorded.
        if (watched && !daily.empty()) engine::Preferences::set(last, today);
        over(watched);
    };
    // `failed` is captured by reference, as it is both fired and compared by address, so it must
    // outlive the answer. The events passed here belong to this object.
    OutsideWorld::instance()->answer([=, this, &failed] {
        if (!engine::Web::reachable()) return fail(failed, IronSourceErrorCode::NoInternetConnection);
        if (engine::Preferences::get(last) == today) return fail(failed, IronSourceErrorCode::AdsDailyLimitReached);
        switch (ending()) {
            case Ending::none:
                return fail(failed, IronSourceErrorCode::NoRVAvailable);
            case Ending::failed:
                return fail(failed, static_cast<IronSourceErrorCode>(failure_));
            case Ending::asked:
                return ask(failed, end);
            // Left are `earned`, which ends as watched, and `declined`, which ends as not watched.
            default:
                end(ending() == Ending::earned);
        }
    });
}

// Who asks for a film while one runs gets the end of that one.
void PlayedAdvertisements::ask(const Failed& kind, const Procedure<bool>& over) {
    // The address of the failure event tells films from offers: a second film request while a film
    // is asked about is dropped, and its listeners hear the events of the first.
    if (shown_ == &kind) return;
    const auto answer = PlayedAdUIPanel::instance()->inquire();
    // Set after `inquire`: should that end an older question, its handler clears `shown_` and
    // would wipe the new value.
    shown_ = &kind;
    answer->onSuccess([this, over](bool watched) {
        shown_ = nullptr;
        over(watched);
    });
}

void PlayedAdvertisements::showRewardedVideo(const std::string& placement) {
    play(placement == AdPlacementID::TV_BURST ? placement : "", onVideoFailed, [this](bool watched) {
        // The reward comes before the closing event; a film not watched to its end fires only the
        // latter.
        if (watched) onVideoRewarded.fire();
        onVideoClosed.fire();
    });
}

void PlayedAdvertisements::showInterstitial() {
    OutsideWorld::instance()->answer([this] { onInterstitialClosed.fire(); });
}

void PlayedAdvertisements::showOfferwall() {
    play("offerwall", onOfferwallFailed, [this](bool done) {
        if (done) onOfferwallCredited.fire(OFFERWALL_CREDITS);
        onOfferwallClosed.fire();
    });
}

}  // namespace Kelmar::inline Hoardkeep
