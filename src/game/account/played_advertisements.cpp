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
    if (!rewardedVideoAvailable()) return;
    onVideoAvailable.fire();
    onOfferwallAvailable.fire();
}

PlayedAdvertisements::Ending PlayedAdvertisements::ending() const {
    return chosen_.value_or(engine::Engine::options().headless ? Ending::earned : Ending::asked);
}

bool PlayedAdvertisements::rewardedVideoAvailable() const {
    return ending() != Ending::none && engine::Web::reachable();
}

void PlayedAdvertisements::play(Failed& failed, Procedure<bool> over) {
    OutsideWorld::instance()->answer([this, &failed, over] {
        if (!engine::Web::reachable()) return fail(failed, IronSourceErrorCode::NoInternetConnection);
        switch (ending()) {
            case Ending::none:
                return fail(failed, IronSourceErrorCode::NoRVAvailable);
            case Ending::failed:
                return fail(failed, static_cast<IronSourceErrorCode>(failure_));
            case Ending::asked:
                return ask(failed, over);
            default:
                over(ending() == Ending::earned);
        }
    });
}

// Who asks for a film while one runs gets the end of that one.
void PlayedAdvertisements::ask(const Failed& kind, const Procedure<bool>& over) {
    if (shown_ == &kind) return;
    const auto answer = PlayedAdUIPanel::instance()->inquire();
    shown_ = &kind;
    answer->onSuccess([this, over](bool watched) {
        shown_ = nullptr;
        over(watched);
    });
}

// Such a service shows a film only so often a day at each place. Here that is the money rain's alone, once: the game's
// own rules limit or earn the others.
void PlayedAdvertisements::showRewardedVideo(const std::string& placement) {
    static constexpr char lastRain[] = "advertisements.TVBurst";
    const std::string today = placement == AdPlacementID::TV_BURST ? toText(SynchronizedTime::startOfDay()) : "";
    if (!today.empty() && engine::Preferences::get(lastRain) == today)
        return OutsideWorld::instance()->answer(
            [this] { fail(onVideoFailed, IronSourceErrorCode::AdsDailyLimitReached); });
    play(onVideoFailed, [this, today](bool watched) {
        if (watched && !today.empty()) engine::Preferences::set(lastRain, today);
        if (watched) onVideoRewarded.fire();
        onVideoClosed.fire();
    });
}

void PlayedAdvertisements::showInterstitial() {
    OutsideWorld::instance()->answer([this] { onInterstitialClosed.fire(); });
}

void PlayedAdvertisements::showOfferwall() {
    play(onOfferwallFailed, [this](bool done) {
        if (done) onOfferwallCredited.fire(OFFERWALL_CREDITS);
        onOfferwallClosed.fire();
    });
}

}  // namespace Kelmar::inline Hoardkeep
