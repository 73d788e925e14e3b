#pragma once

#include "engine/components.h"
#include "rules/flow/game_run.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// The game's entry: sits in the first scene, prepares what everything needs, starts the flow of states, and answers the
// device: the back key, pauses, focus and the end.
class DevMain final : public engine::Component {
public:
    static constexpr int IdleCashTriggerTimeInMinutes = 5;  // away for so long, the player sees what was earned

    static const engine::Link<DevMain>& instance();
    void resetIdleCounter();  // starts the wait for power saving anew
    void checkIdleTimeOnFocus();

    int currentIdleThresholdInMinutes = 0;  // until power saving; 0 for never

private:
    void onCreated() override;
    void onStarted() override;
    void onFrame(float delta) override;
    void onPause(bool isPaused) override;
    void onFocus(bool focus) override;
    void onQuit() override;
    void onDestroyed() override;

    void followPowerSaving();
    void countDownToPowerSaving(float delta);
    void scheduleReminders();

    ServiceMode serviceMode_ = ServiceMode::Development;
    Ref<Registration> powerSavingReg_;

    BOOST_DESCRIBE_CLASS(DevMain, (engine::Component), (), (), (serviceMode_))
};

}  // namespace Kelmar::inline Hoardkeep
