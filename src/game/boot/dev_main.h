#pragma once

#include "core/date_time.h"
#include "engine/components.h"
#include "events/smart_event.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

enum class ServiceMode { Development, Production };
BOOST_DESCRIBE_ENUM(ServiceMode, Development, Production)

// The game's entry: sits in the first scene, prepares what everything needs, starts the flow of states, and answers the
// device: the back key, pauses, focus and the end.
class DevMain final : public engine::Component {
public:
    static constexpr int IdleCashTriggerTimeInMinutes = 5;  // away for so long, the player sees what was earned

    static const engine::Link<DevMain>& instance();
    bool debug() const { return serviceMode_ != ServiceMode::Production; }
    ServiceMode serviceMode() const { return serviceMode_; }
    // Starts the wait for power saving anew; a single second for whoever tries it out.
    void ResetIdleCounter(bool debug);
    void checkIdleTimeOnFocus(DateTime lastPause);

    bool showTutorial = true, loadBundle = true, allowPlayFab = true;
    int currentIdleThresholdInMinutes = 0;  // until power saving; 0 for never
    SmartEvent<float> onUpdate{this};       // the end of every frame

private:
    void onCreated() override;
    void onStarted() override;
    void onFrame(float delta) override;
    void onPause(bool isPaused) override;
    void onFocus(bool focus) override;
    void onQuit() override;
    void onDestroyed() override;

    void installLoggers();
    void countDownToPowerSaving(float delta);
    void scheduleReminders();

    ServiceMode serviceMode_ = ServiceMode::Development;
    DateTime lastPauseTime_ = DateTime::maximum();  // the maximum: no pause to judge
    float idleTimer_ = 0;

    BOOST_DESCRIBE_CLASS(DevMain, (engine::Component), (), (), (serviceMode_))
};

}  // namespace Kelmar::inline Hoardkeep
