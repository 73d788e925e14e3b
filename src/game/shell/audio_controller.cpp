#include "game/shell/audio_controller.h"

#include "engine/log.h"
#include "rules/flow/dev_state_machine.h"
#include "rules/texts/options_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

void fadeOut(const Ref<engine::Sound>& sound) {
    if (sound && sound->valid()) sound->stop(true);
}

}  // namespace

void AudioController::initialize() {
    BGMController::instance()->initialize();
    const auto setVolumes = [this] {
        const auto& options = *OptionsController::instance();
        setEffectVolume(options.getPreferenceFloat(OptionsController::OPTION_SOUND_VOLUME));
        setBGMVolume(options.getPreferenceFloat(OptionsController::OPTION_MUSIC_VOLUME));
    };
    setVolumes();
    following_ = OptionsController::instance()->preferences()->onUpdated().register_(
        [setVolumes](const auto&...) { setVolumes(); });
}

void BGMController::initialize() {
    bgmState_ = OptionsController::instance()->getPreferenceInt(OptionsController::OPTION_BGM);
    following_ =
        DevStateMachine::instance()->onChangedStateFromTo().register_([this](HoardkeepState, HoardkeepState to) {
            using enum HoardkeepState;
            if (to == BattleInitialization || to == Battle || to == UI_WorldMap) playBGM(getBGMName(bgmState_));
        });
}

void BGMController::playBGM(const std::string& name) {
    Ref<engine::Sound>& track = cachedEvents_[name];
    if (!track || !track->valid()) track = engine::Audio::create("event:/BGM/" + name);
    if (track == currentEvent_) return;
    fadeOut(currentEvent_);
    track->start();
    currentEvent_ = track;
}

int BGMController::goToNextBGM() {
    bgmState_ = bgmState_ % TOTAL_BGM + 1;
    playBGM(getBGMName(bgmState_));
    return bgmState_;
}

void BGMController::stopBGM() { fadeOut(currentEvent_); }

void VOController::playGreeting(const std::string& eventPath) {
    stopGreeting();
    try {
        greetingEvent_ = engine::Audio::create(eventPath);
        greetingEvent_->start();
    } catch (...) {
        engine::Log::exception(Exception::current());
    }
}

void VOController::stopGreeting() { fadeOut(greetingEvent_); }

}  // namespace Kelmar::inline Hoardkeep
