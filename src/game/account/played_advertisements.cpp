#include "game/account/played_advertisements.h"

#include "engine/engine.h"
#include "engine/web.h"
#include "online/outside_world.h"
#include "online/torq_iron_source.h"

namespace Kelmar::inline Hoardkeep {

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
    const auto fail = [&failed](IronSourceErrorCode code) {
        failed.fire(static_cast<int>(code), "No advertisement: " + enumName(code));
    };
    OutsideWorld::instance()->answer([this, &failed, fail, over] {
        if (!engine::Web::reachable()) return fail(IronSourceErrorCode::NoInternetConnection);
        switch (ending()) {
            case Ending::none:
                return fail(IronSourceErrorCode::NoRVAvailable);
            case Ending::failed:
                return fail(static_cast<IronSourceErrorCode>(failure_));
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

void PlayedAdvertisements::showRewardedVideo(const std::string&) {
    play(onVideoFailed, [this](bool watched) {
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
