/*
 * Keeps the game's clock as one date, the start at which WallClock::passed began to count, so that
 * the current time is that start plus what has passed. An attempt to ask the server ends in
 * synchronize or setInitialized(true), which settle the start first and then fire
 * onSynchronizeTime. The daily listeners hang on that event and on a task at the next midnight. A
 * Moment remembers the start it was noted by and shifts its date by the difference to the present
 * one.
 */
#include "online/synchronized_time.h"

#include "core/process_wide.h"
#include "core/scheduling/scheduler.h"

namespace Kelmar {
namespace {

DateTime devicesStart() { return WallClock::now() - WallClock::passed(); }

struct Clock : Object {
    ClockSetting setting{devicesStart()};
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

// With a start of 11:50 and ten minutes passed it is 12:00, whatever the device's clock shows by
// now.
DateTime SynchronizedTime::now() { return clock_->setting.start + WallClock::passed(); }
DateTime SynchronizedTime::startOfDay() { return TimeZone::toUtc(TimeZone::local(now()).date()); }
DateTime SynchronizedTime::endOfDay() {
    return TimeZone::toUtc(TimeZone::local(now()).date() + TimeSpan::fromDays(1));  // a day may have 23 or 25 hours
}
bool SynchronizedTime::isBetween(DateTime serverStartTime, DateTime serverEndTime) {
    const DateTime present = now();
    return serverStartTime <= present && present < serverEndTime;
}
// Takes off what the device is ahead: if it shows 12:10 when the corrected time is 12:00, a local
// 12:30 becomes 12:20.
DateTime SynchronizedTime::convertToServerTime(DateTime localTime) { return localTime - (WallClock::now() - now()); }
DateTime SynchronizedTime::parseUnixTimestamp(std::int64_t milliseconds) {
    return DateTime::fromUnixSeconds(0) + TimeSpan{milliseconds * (TimeSpan::ticksPerSecond / 1000)};
}

void SynchronizedTime::synchronize(DateTime serverUTCTime) {
    auto& [start, firstAnswer] = clock_->setting;
    start = serverUTCTime - WallClock::passed();
    // Set by the first answer only. Moment::read uses it for dates loaded before any server had
    // answered.
    if (firstAnswer == DateTime::minimum()) firstAnswer = start;
    // This and the start must be set before setInitialized, which calls the listeners.
    clock_->isSync = true;
    setInitialized(true);
}
bool SynchronizedTime::initialized() { return clock_->initialized; }
void SynchronizedTime::setInitialized(bool initialized) {
    clock_->initialized = initialized;
    if (!initialized) {
        clock_->isSync = false;
        return;
    }
    // Without any answer so far the device's clock is read anew at the end of each attempt. After
    // one, a failed attempt keeps the server's last correction, though isSync stays false.
    if (!clock_->setting.answered()) clock_->setting.start = devicesStart();
    clock_->onSynchronizeTime.fire();
}
bool SynchronizedTime::isSync() { return clock_->isSync; }
const ClockSetting& SynchronizedTime::setting() { return clock_->setting; }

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
    // The first registration sets up the daily work for all later ones. lookAtDay fires onDay
    // before this listener is registered there, so the direct call below is the only one it gets
    // now.
    if (!clock_->answerReg) {
        clock_->answerReg = clock_->onSynchronizeTime.registerWithin(lookAtDay);
        if (clock_->initialized) lookAtDay();
    }
    if (clock_->initialized && look) look();
    return clock_->onDay.register_(std::move(look));
}
// The exchange stores the present time and yields the old one: after a last look at 23:50, a look
// at 00:10 says true and the next one false.
bool SynchronizedTime::isNewDay(DateTime& lastLook) { return startOfDay() > std::exchange(lastLook, now()); }

Moment Moment::planned() {
    Moment end;
    end.planned_ = true;
    return end;
}

Moment& Moment::operator=(DateTime date) {
    date_ = date;
    // Both belong to the date: which clock showed it, and how far that clock had run.
    start_ = clock_->setting.start;
    noted_ = WallClock::passed();
    return *this;
}

void Moment::load(DateTime saved) {
    *this = saved;
    // A date from an earlier run was shown by a clock that nobody knows until a server answers.
    if (!clock_->setting.answered()) start_ = DateTime::minimum();
}

DateTime Moment::saved(const ClockSetting& clock) const {
    return start_ == DateTime::minimum() && !clock.answered() ? date_ : read(clock);
}

DateTime Moment::read(const ClockSetting& clock) const {
    if (date_ == DateTime::minimum() || date_ == DateTime::maximum()) return date_;
    // A loaded date counts from the first answer once there is one; before that it counts from the
    // present start, which makes the shift below zero.
    const DateTime then = start_ != DateTime::minimum() ? start_ : clock.answered() ? clock.firstAnswer : clock.start;
    // Something noted at 10:30 by a clock that started at 10:00 reads 9:30 once the start is
    // corrected to 9:00, so the time since then stays the same. Unless it was planned, a date
    // later than its noting is first cut back to that moment.
    return (planned_ ? date_ : std::min(date_, then + noted_)) + (clock.start - then);
}

}  // namespace Kelmar
