#pragma once

#include "core/date_time.h"
#include "events/smart_event.h"

namespace Kelmar {

using namespace TorqEngine;

// What dates are read by: the date at which `WallClock::passed` began to count, as the clock has it now, and as the
// server's first answer had it.
struct ClockSetting {
    bool answered() const { return firstAnswer != DateTime::minimum(); }  // the server has told the time once

    DateTime start, firstAnswer = DateTime::minimum();
};

// The one current time of the game: the server's as it was last told, or the device's as long as no server has ever
// answered, and what has really passed since. So it only jumps at the end of an attempt to ask, and moving the device's
// clock in between gains nothing.
class SynchronizedTime {
public:
    static DateTime now();
    // The player's own midnights, by the corrected clock.
    static DateTime startOfDay();
    static DateTime endOfDay();
    static TimeSpan timeUntil(DateTime serverTime) { return serverTime - now(); }
    static TimeSpan timeSince(DateTime serverTime) { return now() - serverTime; }
    // The end no longer belongs to it.
    static bool isBetween(DateTime serverStartTime, DateTime serverEndTime);
    static DateTime convertToServerTime(DateTime localTime);
    static DateTime parseUnixTimestamp(std::int64_t milliseconds);

    static void synchronize(DateTime serverUTCTime);
    // An attempt to ask the server has ended, well or badly, and no new one runs.
    static bool initialized();
    static void setInitialized(bool initialized);
    // The correction is the server's, not an older one or none.
    static bool isSync();
    static const ClockSetting& setting();

    // Called at the end of every attempt, and at once when one has ended already.
    [[nodiscard]] static Ref<Registration> registerOnSynchronize(Procedure<> action);
    // Called at once, and then none is returned, or at the end of the next attempt.
    [[nodiscard]] static Ref<Registration> registerOnSynchronizeOnce(Procedure<> action);
    // For what starts anew each day: called at each midnight of the player, at the end of every attempt, since that may
    // have moved the clock to another day, and at once when one has ended already.
    [[nodiscard]] static Ref<Registration> registerOnDay(Procedure<> look);
    // Whether a new day has begun since the last look, which is now.
    static bool isNewDay(DateTime& lastLook);
};

// When something began. The date moves along whenever the clock jumps, so that whatever has begun takes its time, and
// what is over stays over. One that was saved keeps its date until a server has answered, and should the clock have
// been ahead then, it becomes the moment at which it was loaded. The minimum and the maximum mean never.
class Moment {
public:
    Moment() = default;
    explicit Moment(DateTime date) { *this = date; }
    static Moment planned();  // for an end, which may lie in the future

    Moment& operator=(DateTime date);                                        // by the present clock
    operator DateTime() const { return read(SynchronizedTime::setting()); }  // by the present clock, too

    void load(DateTime saved);
    DateTime saved(const ClockSetting& clock) const;  // as it was loaded, until a server has answered
    DateTime noted() const { return date_; }          // or loaded, by the clock of that time

    friend DateTime operator+(const Moment& moment, TimeSpan span) { return DateTime(moment) + span; }
    friend bool operator==(const Moment& a, const Moment& b) { return DateTime(a) == DateTime(b); }

private:
    DateTime read(const ClockSetting& clock) const;

    DateTime date_;
    DateTime start_;  // of the clock that showed this date; the minimum as long as nobody knows
    TimeSpan noted_;  // by `WallClock::passed`
    bool planned_ = false;
};

}  // namespace Kelmar
