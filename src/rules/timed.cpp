/*
 * Tells by the synchronized clock where a span of time stands, and calls an owner back when one
 * ends. EndWatch registers with the clock in start; each look then drops what was scheduled and
 * calls the owner, who names the coming ends through expect.
 */
#include "rules/timed.h"

namespace Kelmar::inline Hoardkeep {

bool ITimed::isActive() const { return startTime() != DateTime::maximum() && SynchronizedTime::now() < expiryTime(); }
bool ITimed::isStarted() const { return startTime() < SynchronizedTime::now(); }
bool ITimed::isEnded() const { return expiryTime() < SynchronizedTime::now(); }
double ITimed::remainingSeconds() const { return SynchronizedTime::timeUntil(expiryTime()).totalSeconds(); }

bool ICooldownTimed::isCooldown() const { return SynchronizedTime::isBetween(expiryTime(), cooldownEndTime()); }
bool ICooldownTimed::isCooldownEnded() const { return cooldownEndTime() < SynchronizedTime::now(); }
double ICooldownTimed::remainingCooldownSeconds() const {
    return SynchronizedTime::timeUntil(cooldownEndTime()).totalSeconds();
}

void EndWatch::start() {
    // Starting twice thus leaves one registration.
    stop();
    clockReg_ = SynchronizedTime::registerOnSynchronize([this] { look(); });
}

void EndWatch::stop() {
    clockReg_ = {};
    scheduler_->clearAll();
}

void EndWatch::look() {
    // Cleared first, so that ends named during look_ replace the old ones.
    scheduler_->clearAll();
    look_();
}

void EndWatch::expect(DateTime end) {
    if (SynchronizedTime::now() < end) scheduler_->addRealTimeSchedule(end, [this] { look(); });
}

}  // namespace Kelmar::inline Hoardkeep
