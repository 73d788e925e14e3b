#pragma once

#include "core/process_wide.h"
#include "engine/audio.h"
#include "ui/widget_binder.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The volumes, which follow the player's choice, and the sounds of buttons.
class AudioController final : public TorqStage::UI::IAudioManager {
public:
    static constexpr char EFFECTBUS[] = "bus:/SoundEffect";
    static constexpr char BGMBUS[] = "bus:/BGM";

    static const Ref<AudioController>& instance() { return singleton<AudioController>(); }
    void initialize();
    void setEffectVolume(float volume) { engine::Audio::setVolume(EFFECTBUS, volume); }
    void setBGMVolume(float volume) { engine::Audio::setVolume(BGMBUS, volume); }
    void playOneShot(const std::string& eventId) override { engine::Audio::playOnce(eventId); }

private:
    Ref<Registration> following_;
};

// One of three tunes, which goes on from screen to screen.
class BGMController final : public Object {
public:
    static constexpr int TOTAL_BGM = 3;

    static const Ref<BGMController>& instance() { return singleton<BGMController>(); }
    void initialize();  // from then on the music begins with the tower
    static std::string getBGMName(int number) { return "BGM" + std::to_string(number); }
    void playBGM(const std::string& name);
    int goToNextBGM();  // its number
    void stopBGM();

private:
    int bgmState_ = 1;
    std::map<std::string, Ref<engine::Sound>> cachedEvents_;
    Ref<engine::Sound> currentEvent_;
    Ref<Registration> following_;
};

// A character's greeting, one at a time.
class VOController final : public Object {
public:
    static const Ref<VOController>& instance() { return singleton<VOController>(); }
    void playGreeting(const std::string& eventPath);
    void stopGreeting();

private:
    Ref<engine::Sound> greetingEvent_;
};

}  // namespace Kelmar::inline Hoardkeep
