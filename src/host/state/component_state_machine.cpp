#include "host/state/component_state_machine.h"

#include <algorithm>

#include "engine/time.h"

namespace TorqStage {

bool StateBase::canSerial(int serialState) const {
    return std::find(bannedSerialStates.begin(), bannedSerialStates.end(), serialState) == bannedSerialStates.end();
}

void StateBase::unbanSerialState(const StateID& state) {
    const auto at = std::find(bannedSerialStates.begin(), bannedSerialStates.end(), state.id);
    if (at != bannedSerialStates.end()) bannedSerialStates.erase(at);
}

double StateBase::currentScaledTime() const { return engine::Time::now() * timeScale; }

void StateBase::onFrame(float delta) {
    stateTimerFrame_ += delta * timeScale;
    _update(delta * timeScale);
}

void StateBase::enterTimers() {
    stateTimerFrame_ = 0;
    lastEnterTime_ = currentScaledTime();
    setEnabled(true);
}

void StateBase::exitTimers() {
    lastExitTime_ = currentScaledTime();
    setEnabled(false);
}

void StateBase::setTimeScale(float newScale) {
    const double now = engine::Time::now();
    const double old = std::exchange(timeScale, newScale);
    // The real moments of the last entry and exit stay what they were.
    for (double* moment : {&lastEnterTime_, &lastExitTime_})
        if (*moment > 0 && old != 0) *moment = (now - (old * now - *moment) / old) * newScale;
}

void StateBase::clear() {
    StateBase::dispose();
    lastEnterTime_ = lastExitTime_ = never;
}

void StateBase::dispose() {
    timeScale = 1;
    bannedSerialStates.clear();
    stateTimerFrame_ = 0;
    setEnabled(false);
}

}  // namespace TorqStage
