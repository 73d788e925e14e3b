#pragma once

#include "core/date_time.h"
#include "events/smart_event.h"

namespace Kelmar {

using namespace TorqEngine;

// The one current time of the game: the device's clock, corrected by the server's as soon as one has answered. Moving
// the device's clock gains nothing from then on.
class SynchronizedTime {
public:
    static DateTime now() { return convertToServerTime(WallClock::now()); }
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

    // Called at the end of every attempt, and at once when one has ended already.
    [[nodiscard]] static Ref<Registration> registerOnSynchronize(Procedure<> action);
    // Called at once, and then none is returned, or at the end of the next attempt.
    [[nodiscard]] static Ref<Registration> registerOnSynchronizeOnce(Procedure<> action);
    [[nodiscard]] static Ref<Registration> registerOnDay(Procedure<> look) { return registerOnSynchronize(look); }
};

}  // namespace Kelmar
