/*
 * Pins down the arithmetic, the text forms and the calendar of the time types, then the clock and
 * the time zone. Spans and moments are plain values here: their texts must parse back to the same
 * value, and sums stop at the limits instead of wrapping round. The clock and zone tests change
 * state that the whole process shares, namely the wall clock, the TZ variable and the zone offset.
 * They hand control back to the system at their end, or tests running later in the same process
 * would see their settings.
 */
#include "core/date_time.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

namespace TorqEngine {
namespace {

TEST(TimeSpan, TextsReadBackAsTheyWereWritten) {
    // One tick is the seventh decimal of a second, so a span of -1 prints as -00:00:00.0000001.
    // The minimum lies one tick further from zero than the maximum (5808 against 5807 at the end),
    // so a parser that builds the positive value first and negates it afterwards would overflow on
    // the last row.
    const std::pair<TimeSpan, std::string> cases[] = {
        {{}, "00:00:00"},
        {TimeSpan::fromSeconds(3661.5), "01:01:01.5000000"},
        {TimeSpan::fromDays(1), "1.00:00:00"},
        {TimeSpan::fromHours(-25), "-1.01:00:00"},
        {TimeSpan{-1}, "-00:00:00.0000001"},
        {TimeSpan::maximum(), "10675199.02:48:05.4775807"},
        {TimeSpan::minimum(), "-10675199.02:48:05.4775808"},
    };
    for (const auto& [span, text] : cases) {
        EXPECT_EQ(span.toString(), text);
        EXPECT_EQ(TimeSpan::parse(text), span) << text;
    }
    // A lone number counts days, while two fields are hours and minutes: 2 * 60 + 30 = 150.
    EXPECT_EQ(TimeSpan::parse("3"), TimeSpan::fromDays(3));
    EXPECT_EQ(TimeSpan::parse("02:30"), TimeSpan::fromMinutes(150));
    // The whole text has to fit the pattern: hour 25 and minute 60 are out of range, a point needs
    // digits behind it, and a trailing blank or a second sign is refused.
    for (const char* text : {"", "x", "25:00:00", "1:60:00", "1:00:00.", "1:00:00 ", "--1:00"})
        EXPECT_FALSE(TimeSpan::parse(text)) << text;
}

TEST(TimeSpan, StopsAtItsLimits) {
    EXPECT_EQ(TimeSpan::maximum() + TimeSpan{1}, TimeSpan::maximum());
    EXPECT_EQ(TimeSpan::minimum() - TimeSpan{1}, TimeSpan::minimum());
    // The minimum has no positive counterpart, so its negation ends one tick short, at the
    // maximum.
    EXPECT_EQ(-TimeSpan::minimum(), TimeSpan::maximum());
    // 1e30 days is far beyond what the tick count can hold, so the limit has to be applied while
    // the value is still a double; converting it to an integer first would be undefined.
    EXPECT_EQ(TimeSpan::fromDays(1e30), TimeSpan::maximum());
    EXPECT_EQ(TimeSpan::fromSeconds(-1e30), TimeSpan::minimum());
}

TEST(TimeSpan, ShowsTheHandsOfAClock) {
    // This is -183845 seconds. The parts are cut toward zero and carry the sign of the whole, so
    // they read -2, -3, -4 and -5 rather than -3 days plus a positive rest.
    const auto span = TimeSpan::fromSeconds(-(86400 * 2 + 3600 * 3 + 60 * 4 + 5));
    EXPECT_EQ(span.days(), -2);
    EXPECT_EQ(span.hours(), -3);
    EXPECT_EQ(span.minutes(), -4);
    EXPECT_EQ(span.seconds(), -5);
}

TEST(DateTime, KnowsTheCalendar) {
    struct Case {
        const char* text;
        int year, month, day, weekday;
    };
    // Monday is 1, which makes Thursday, 1 January 1970, a 4. The first entry spells out Case
    // because the element type of the braced list is deduced from it. A fraction is printed when
    // there is one, as in the 2024 row, and left out otherwise.
    for (const auto& [text, year, month, day, weekday] : {Case{"0001-01-01T00:00:00", 1, 1, 1, 1},
                                                          {"1900-02-28T23:59:59", 1900, 2, 28, 3},
                                                          {"1970-01-01T00:00:00", 1970, 1, 1, 4},
                                                          {"2000-02-29T12:00:00", 2000, 2, 29, 2},
                                                          {"2024-12-31T23:59:59.9999999", 2024, 12, 31, 2},
                                                          {"9999-12-31T00:00:00", 9999, 12, 31, 5}}) {
        const auto moment = DateTime::parse(text);
        ASSERT_TRUE(moment) << text;
        EXPECT_EQ(moment->toString(), text);
        EXPECT_EQ(moment->date(), DateTime::of(year, month, day)) << text;
        // Packs the three parts into one number, so 29 February 2000 is compared as 20000229.
        EXPECT_EQ(moment->year() * 10000 + moment->month() * 100 + moment->day(), year * 10000 + month * 100 + day);
        EXPECT_EQ(moment->dayOfWeek(), weekday) << text;
    }
    EXPECT_EQ(DateTime::of(1970, 1, 1).unixSeconds(), 0);
    EXPECT_EQ(DateTime::fromUnixSeconds(1714564800), DateTime::of(2024, 5, 1, 12));
}

TEST(DateTime, ReadsWhatServersAndPeopleWrite) {
    const DateTime noon = DateTime::of(2024, 5, 1, 12);
    // Five spellings of one moment. Without a zone the text counts as UTC; an offset is taken off,
    // so 21:00 - 9:00 and 06:30 + 5:30 both give 12:00, with or without a colon in the offset.
    for (const char* text : {"2024-05-01T12:00:00Z", "2024-05-01T12:00", "2024-05-01 12:00:00.000",
                             "2024-05-01T21:00:00+09:00", "2024-05-01T06:30:00-0530"})
        EXPECT_EQ(DateTime::parse(text), noon) << text;
    EXPECT_EQ(DateTime::parse("2024-05-01"), noon.date());
    // 2023 has no 29 February, and there is no year 0, month 13 or hour 24. A time needs at least
    // hours and minutes, and nothing may follow it.
    for (const char* text : {"", "2024-05", "2023-02-29", "2024-13-01", "2024-05-01T24:00:00", "2024-05-01T12",
                             "0000-01-01", "2024-05-01T12:00:00x"})
        EXPECT_FALSE(DateTime::parse(text)) << text;
}

TEST(DateTime, NeverAndForEverStay) {
    EXPECT_EQ(DateTime::maximum() + TimeSpan::fromDays(1), DateTime::maximum());
    EXPECT_EQ(DateTime::minimum() - TimeSpan::fromDays(1), DateTime::minimum());
    EXPECT_EQ(DateTime::of(2024, 1, 1) + TimeSpan::maximum(), DateTime::maximum());
    // The last moment has to keep its final tick on the way through text, or it would no longer
    // equal the limit.
    EXPECT_EQ(DateTime::parse(DateTime::maximum().toString()), DateTime::maximum());
}

TEST(WallClock, StandsStillUntilItIsMoved) {
    // Setting the clock also stops it, which is what allows the exact comparisons below.
    WallClock::set(DateTime::of(2024, 5, 1));
    WallClock::advance(TimeSpan::fromHours(2));
    EXPECT_EQ(WallClock::now(), DateTime::of(2024, 5, 1, 2));
    const TimeSpan passed = WallClock::passed();
    // move shifts the time of day but not the count of passed time; advance changes both. From
    // 02:00 the clock goes back to 23:00 the day before, then one hour on to midnight.
    WallClock::move(TimeSpan::fromHours(-3));
    EXPECT_EQ(WallClock::passed(), passed);
    WallClock::advance(TimeSpan::fromHours(1));
    EXPECT_EQ(WallClock::passed() - passed, TimeSpan::fromHours(1));
    EXPECT_EQ(WallClock::now(), DateTime::of(2024, 5, 1));
    WallClock::followSystem();
    const DateTime now = WallClock::now();
    EXPECT_GT(now, DateTime::of(2024, 6, 1));
    // While the system clock is followed, advance lays an offset over it instead of stopping it.
    // The loop below would not end if the clock stood still.
    WallClock::advance(TimeSpan::fromDays(-1));
    const DateTime yesterday = WallClock::now();
    EXPECT_LT(yesterday, now);
    while (WallClock::now() == yesterday) {  // it runs on
    }
    WallClock::followSystem();
    // Following the system again also drops the offset of minus one day.
    EXPECT_GE(WallClock::now(), now);
}

TEST(TimeZone, LocalTimesLeadBackToTheirMoments) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);  // summer time from 31 March to 27 October 2024
    // The C library takes over a changed TZ for certain only when tzset is called.
    tzset();
    // The clocks change at 01:00 UTC. On 31 March 00:30 becomes 01:30 and 01:30 becomes 03:30,
    // skipping hour 2. The October rows give 01:30 and 03:30, just outside the hour that occurs
    // twice, where a local time could not name one moment.
    const std::pair<DateTime, int> cases[] = {
        {DateTime::of(2024, 1, 15, 12), 13},     {DateTime::of(2024, 7, 15, 12), 14},
        {DateTime::of(2024, 3, 31, 0, 30), 1},   {DateTime::of(2024, 3, 31, 1, 30), 3},
        {DateTime::of(2024, 10, 26, 23, 30), 1}, {DateTime::of(2024, 10, 27, 2, 30), 3},
    };
    for (const auto& [moment, hour] : cases) {
        const DateTime local = TimeZone::local(moment);
        EXPECT_EQ(local.hour(), hour) << moment.toString();
        EXPECT_EQ(TimeZone::toUtc(local), moment);
    }
    // Where the day begins with an hour that never was, and where it begins twice.
    setenv("TZ", "CST5CDT,M3.2.0/0,M11.1.0/1", 1);
    tzset();
    // Standard time is UTC-5 here and the clock jumps from 00:00 to 01:00, so the missing midnight
    // maps to the moment of the jump, 05:00 UTC.
    EXPECT_EQ(TimeZone::toUtc(DateTime::of(2024, 3, 10)), DateTime::of(2024, 3, 10, 5));
    EXPECT_EQ(TimeZone::local(DateTime::of(2024, 3, 10, 5)).hour(), 1);
    // Midnight occurs at 04:00 UTC in summer time and again at 05:00 UTC; the earlier one is
    // taken.
    EXPECT_EQ(TimeZone::toUtc(DateTime::of(2024, 11, 3)), DateTime::of(2024, 11, 3, 4));
    unsetenv("TZ");
    tzset();

    // A fixed offset takes the place of the system's zone: 07:00 - 8 hours is 23:00 on the day
    // before.
    TimeZone::set(TimeSpan::fromHours(-8));
    EXPECT_EQ(TimeZone::local(DateTime::of(2024, 5, 1, 7)), DateTime::of(2024, 4, 30, 23));
    TimeZone::followSystem();
}

}  // namespace
}  // namespace TorqEngine
