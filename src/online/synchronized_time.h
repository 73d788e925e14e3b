#pragma once

#include "core/date_time.h"
#include "events/smart_event.h"

namespace Kelmar {

using namespace TorqEngine;

// The one current time of the game: the device's clock until the server has answered, and from then on the server's
// time and what has really passed since. Moving the device's clock gains nothing any more.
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
    // What was noted while the device's clock was ahead becomes now, once the server has answered. The maximum is never.
    static DateTime notInFuture(DateTime noted);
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
    // For what starts anew each day: called at each midnight of the player, at the end of every attempt, since that may
    // have moved the clock to another day, and at once when one has ended already.
    [[nodiscard]] static Ref<Registration> registerOnDay(Procedure<> look);
    // Whether a new day has begun since the last look, which is now.
    static bool isNewDay(DateTime& lastLook);
};

}  // namespace Kelmar
