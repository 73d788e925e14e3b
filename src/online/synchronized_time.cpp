#include "online/synchronized_time.h"

#include "core/process_wide.h"
#include "core/scheduling/scheduler.h"

namespace Kelmar {
namespace {

struct Clock : Object {
    std::optional<DateTime> start;  // the server's time when `WallClock::passed` began to count
    bool initialized = false, isSync = false;
    SmartEvent<> onSynchronizeTime{this}, onDay{this};
    TaskCancelAction midnight;
    Ref<Registration> answerReg;
};
ProcessWide<Clock> clock_;

void lookAtDay() {
    // Every answer may have moved the next midnight. The task comes a little into the new day, when it has surely
    // begun.
    clock_->midnight.dispatch();
    clock_->midnight = SchedulerFactory::getScheduler()->addRealTimeSchedule(
        SynchronizedTime::endOfDay() + TimeSpan::fromSeconds(0.5), lookAtDay);
    clock_->onDay.fire();
}

}  // namespace

DateTime SynchronizedTime::now() { return clock_->start ? *clock_->start + WallClock::passed() : WallClock::now(); }
DateTime SynchronizedTime::startOfDay() { return TimeZone::toUtc(TimeZone::local(now()).date()); }
DateTime SynchronizedTime::endOfDay() {
    return TimeZone::toUtc(TimeZone::local(now()).date() + TimeSpan::fromDays(1));  // a day may have 23 or 25 hours
}
bool SynchronizedTime::isBetween(DateTime serverStartTime, DateTime serverEndTime) {
    const DateTime present = now();
    return serverStartTime <= present && present < serverEndTime;
}
DateTime SynchronizedTime::notInFuture(DateTime noted) {
    return clock_->start && noted != DateTime::maximum() ? std::min(noted, now()) : noted;
}
DateTime SynchronizedTime::convertToServerTime(DateTime localTime) { return localTime - (WallClock::now() - now()); }
DateTime SynchronizedTime::parseUnixTimestamp(std::int64_t milliseconds) {
    return DateTime::fromUnixSeconds(0) + TimeSpan{milliseconds * (TimeSpan::ticksPerSecond / 1000)};
}

void SynchronizedTime::synchronize(DateTime serverUTCTime) {
    clock_->start = serverUTCTime - WallClock::passed();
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

Ref<Registration> SynchronizedTime::registerOnDay(Procedure<> look) {
    if (!clock_->answerReg) clock_->answerReg = registerOnSynchronize(lookAtDay);
    if (clock_->initialized && look) look();
    return clock_->onDay.register_(std::move(look));
}
bool SynchronizedTime::isNewDay(DateTime& lastLook) { return startOfDay() > std::exchange(lastLook, now()); }

}  // namespace Kelmar
