#include "online/synchronized_time.h"

#include "core/process_wide.h"

namespace Kelmar {
namespace {

struct Clock : Object {
    TimeSpan offset;  // what the device's clock is ahead
    bool initialized = false, isSync = false;
    SmartEvent<> onSynchronizeTime{this};
};
ProcessWide<Clock> clock_;

}  // namespace

DateTime SynchronizedTime::startOfDay() { return TimeZone::toUtc(TimeZone::local(now()).date()); }
DateTime SynchronizedTime::endOfDay() {
    return TimeZone::toUtc(TimeZone::local(now()).date() + TimeSpan::fromDays(1));  // a day may have 23 or 25 hours
}
bool SynchronizedTime::isBetween(DateTime serverStartTime, DateTime serverEndTime) {
    const DateTime present = now();
    return serverStartTime <= present && present < serverEndTime;
}
DateTime SynchronizedTime::convertToServerTime(DateTime localTime) { return localTime - clock_->offset; }
DateTime SynchronizedTime::parseUnixTimestamp(std::int64_t milliseconds) {
    return DateTime::fromUnixSeconds(0) + TimeSpan{milliseconds * (TimeSpan::ticksPerSecond / 1000)};
}

void SynchronizedTime::synchronize(DateTime serverUTCTime) {
    clock_->offset = WallClock::now() - serverUTCTime;
    clock_->isSync = true;
    setInitialized(true);
}
bool SynchronizedTime::initialized() { return clock_->initialized; }
void SynchronizedTime::setInitialized(bool initialized) {
    clock_->initialized = initialized;
    if (initialized)
        clock_->onSynchronizeTime.fire();
    else
        clock_->isSync = false;
}
bool SynchronizedTime::isSync() { return clock_->isSync; }

Ref<Registration> SynchronizedTime::registerOnSynchronize(Procedure<> action) {
    if (clock_->initialized && action) action();
    return clock_->onSynchronizeTime.register_(std::move(action));
}
Ref<Registration> SynchronizedTime::registerOnSynchronizeOnce(Procedure<> action) {
    if (!clock_->initialized) return clock_->onSynchronizeTime.registerOnce(std::move(action));
    if (action) action();
    return {};
}

}  // namespace Kelmar
