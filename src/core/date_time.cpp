/*
 * Does the arithmetic, calendar parts and text forms of time spans and UTC moments, and runs a
 * clock and a time zone that can be overridden. Spans and moments are added in 128 bits and then
 * cut to their limits. Both parsers walk the text with one small reader and give no value on
 * leftover text. The clock and zone functions share one file-wide state, where a time or offset
 * set by hand wins over the system's until it is dropped.
 */
#include "core/date_time.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <ctime>
#include <utility>

namespace TorqEngine {
namespace {

constexpr std::int64_t ticksPerDay = 86400 * TimeSpan::ticksPerSecond;
constexpr int daysToEpoch = 719'162;  // from year 1 to 1970
constexpr std::int64_t unixEpoch = daysToEpoch * ticksPerDay;

std::int64_t saturated(__int128 ticks) {
    if (ticks > INT64_MAX) return INT64_MAX;
    if (ticks < INT64_MIN) return INT64_MIN;
    return static_cast<std::int64_t>(ticks);
}

std::int64_t fromTicks(double ticks) {
    if (std::isnan(ticks)) return 0;
    // llround has no defined result outside the 64-bit range, so such values are cut first. NaN
    // compares false with everything and needs its own check above.
    if (ticks >= 9.2233720368547e18) return INT64_MAX;
    if (ticks <= -9.2233720368547e18) return INT64_MIN;
    return std::llround(ticks);
}

DateTime clamped(__int128 ticks) {
    if (ticks < DateTime::minimum().ticks) return DateTime::minimum();
    if (ticks > DateTime::maximum().ticks) return DateTime::maximum();
    return {static_cast<std::int64_t>(ticks)};
}

std::chrono::year_month_day calendar(DateTime moment) {
    // The division drops the time of day. Tick 0 becomes day -719162 of the Unix count, which is
    // the first of January of year 1.
    return std::chrono::sys_days(std::chrono::days(moment.ticks / ticksPerDay - daysToEpoch));
}

// Reads a text from left to right; every step tells whether it found what it was asked for.
struct Reader {
    std::string_view rest;

    bool skip(char c) {
        if (rest.empty() || rest.front() != c) return false;
        rest.remove_prefix(1);
        return true;
    }
    // Reads at most `most` digits; the default of 9 cannot overflow an int. With 4, "20240501"
    // gives 2024 and leaves "0501".
    bool number(int& value, std::size_t most = 9) {
        const char* end = rest.data() + std::min(rest.size(), most);
        // from_chars would accept a minus sign, so the first character must be a digit.
        if (rest.empty() || rest.front() < '0' || rest.front() > '9') return false;
        const auto [after, error] = std::from_chars(rest.data(), end, value);
        if (error != std::errc()) return false;
        rest.remove_prefix(static_cast<std::size_t>(after - rest.data()));
        return true;
    }
    // What follows a decimal point, in ticks.
    bool fraction(std::int64_t& ticks) {
        std::size_t digits = 0;
        ticks = 0;
        // Digits after the seventh are consumed but dropped, and missing ones are filled with
        // zeros below: "25" becomes 2500000 ticks.
        for (; !rest.empty() && rest.front() >= '0' && rest.front() <= '9'; rest.remove_prefix(1), ++digits)
            if (digits < 7) ticks = ticks * 10 + (rest.front() - '0');
        for (std::size_t i = digits; i < 7; ++i) ticks *= 10;
        return digits > 0;
    }
};

// Expects a fraction above zero, as its caller checks: 2500000 becomes ".25".
std::string fractionText(std::int64_t ticks) {
    std::string text = fmt::format(".{:07}", ticks);
    while (text.back() == '0') text.pop_back();
    return text;
}

struct Clocks {
    // While this holds a value the clock stands still at it and `ahead` is not used.
    std::optional<DateTime> now;
    TimeSpan ahead;   // of the system's clock
    TimeSpan passed;  // beside the machine's own time
    std::optional<TimeSpan> offset;
};
Clocks clocks;

TimeSpan systemOffset(DateTime moment) {
    // Years outside of the system's tables use the offset of their nearest edge.
    const auto seconds = static_cast<std::time_t>(std::clamp(moment.unixSeconds(), 0.0, 4e9));
    std::tm parts{};
    // If the system cannot convert the time, the offset is zero.
    if (!localtime_r(&seconds, &parts)) return {};
    return TimeSpan::fromSeconds(static_cast<double>(parts.tm_gmtoff));
}

}  // namespace

TimeSpan TimeSpan::fromMilliseconds(double milliseconds) { return {fromTicks(milliseconds * 1e4)}; }
TimeSpan TimeSpan::fromSeconds(double seconds) { return {fromTicks(seconds * 1e7)}; }
TimeSpan operator+(TimeSpan a, TimeSpan b) { return {saturated(__int128{a.ticks} + b.ticks)}; }
TimeSpan operator-(TimeSpan a, TimeSpan b) { return {saturated(__int128{a.ticks} - b.ticks)}; }

std::string TimeSpan::toString() const {
    // Negating the smallest 64-bit value would overflow, so the magnitude is taken in unsigned
    // arithmetic.
    const auto all =
        ticks < 0 ? std::uint64_t{0} - static_cast<std::uint64_t>(ticks) : static_cast<std::uint64_t>(ticks);
    const std::uint64_t seconds = all / ticksPerSecond;
    std::string text = ticks < 0 ? "-" : "";
    // Days show only from one full day on: 90061 seconds become "1.01:01:01".
    if (seconds >= 86400) text += fmt::format("{}.", seconds / 86400);
    text += fmt::format("{:02}:{:02}:{:02}", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
    if (const auto rest = all % ticksPerSecond) text += fmt::format(".{:07}", rest);
    return text;
}

std::optional<TimeSpan> TimeSpan::parse(std::string_view text) {
    Reader reader{text};
    const bool negative = reader.skip('-');
    int days = 0, hours = 0, minutes = 0, seconds = 0;
    std::int64_t fraction = 0;
    if (!reader.number(hours)) return {};
    if (reader.rest.empty()) {
        // A number alone means days, so "5" is five days, not five hours.
        days = std::exchange(hours, 0);
    } else {
        if (reader.skip('.')) {
            // The dot shows that the number already read was the days.
            days = hours;
            if (!reader.number(hours)) return {};
        }
        if (!reader.skip(':') || !reader.number(minutes)) return {};
        if (reader.skip(':') && !reader.number(seconds)) return {};
        if (reader.skip('.') && !reader.fraction(fraction)) return {};
    }
    if (!reader.rest.empty() || hours > 23 || minutes > 59 || seconds > 59) return {};
    // Nine digits of days can exceed 64 bits once turned into ticks, so the sum is made in 128
    // bits and cut afterwards.
    const __int128 all = (((__int128{days} * 24 + hours) * 60 + minutes) * 60 + seconds) * ticksPerSecond + fraction;
    return TimeSpan{saturated(negative ? -all : all)};
}

DateTime DateTime::of(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    const std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count() + daysToEpoch;
    // The time parts are simply added, so hour 25 lands on the next day. Ranges are not checked
    // here; parse checks them before it calls.
    return clamped(__int128{days} * ticksPerDay + ((hour * 60LL + minute) * 60 + second) * TimeSpan::ticksPerSecond +
                   millisecond * 10'000LL);
}

DateTime DateTime::fromUnixSeconds(double seconds) { return clamped(__int128{unixEpoch} + fromTicks(seconds * 1e7)); }
double DateTime::unixSeconds() const { return static_cast<double>(ticks - unixEpoch) / 1e7; }
int DateTime::year() const { return static_cast<int>(calendar(*this).year()); }
int DateTime::month() const { return static_cast<int>(static_cast<unsigned>(calendar(*this).month())); }
int DateTime::day() const { return static_cast<int>(static_cast<unsigned>(calendar(*this).day())); }
// Tick 0 falls on a Monday, hence the 1 added to the day count.
int DateTime::dayOfWeek() const { return static_cast<int>((ticks / ticksPerDay + 1) % 7); }
DateTime DateTime::date() const { return {ticks - ticks % ticksPerDay}; }
DateTime operator+(DateTime moment, TimeSpan span) { return clamped(__int128{moment.ticks} + span.ticks); }
DateTime operator-(DateTime moment, TimeSpan span) { return clamped(__int128{moment.ticks} - span.ticks); }

std::string DateTime::toString() const {
    std::string text =
        fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", year(), month(), day(), hour(), minute(), second());
    if (const auto rest = ticks % TimeSpan::ticksPerSecond) text += fractionText(rest);
    return text;
}

std::optional<DateTime> DateTime::parse(std::string_view text) {
    Reader reader{text};
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    std::int64_t fraction = 0;
    if (!reader.number(year, 4) || !reader.skip('-') || !reader.number(month, 2) || !reader.skip('-') ||
        !reader.number(day, 2))
        return {};
    if (reader.skip('T') || reader.skip(' ')) {
        if (!reader.number(hour, 2) || !reader.skip(':') || !reader.number(minute, 2)) return {};
        if (reader.skip(':') && !reader.number(second, 2)) return {};
        if (reader.skip('.') && !reader.fraction(fraction)) return {};
    }
    TimeSpan zone;
    const bool east = reader.skip('+');
    if (east || reader.skip('-')) {
        int hours = 0, minutes = 0;
        if (!reader.number(hours, 2)) return {};
        reader.skip(':');
        // The result is ignored because minutes are optional: "+09", "+0900" and "+09:00" all give
        // 540 minutes.
        reader.number(minutes, 2);
        zone = TimeSpan::fromMinutes((east ? 1 : -1) * (hours * 60 + minutes));
    } else {
        reader.skip('Z');
    }
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    // The date check knows month lengths and leap years, so 2023-02-29 is refused.
    if (!reader.rest.empty() || year < 1 || !date.ok() || hour > 23 || minute > 59 || second > 59) return {};
    // A zone east of UTC is ahead of it, so its offset is subtracted: 12:00+09:00 is 03:00 UTC.
    return of(year, month, day, hour, minute, second) + TimeSpan{fraction} - zone;
}

DateTime WallClock::now() {
    if (clocks.now) return *clocks.now;
    const auto since = std::chrono::system_clock::now().time_since_epoch();
    // The system's time is taken in nanoseconds, and 100 of them make a tick.
    return DateTime{unixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(since).count() / 100} +
           clocks.ahead;
}
void WallClock::set(DateTime now) { clocks.now = now; }
void WallClock::advance(TimeSpan by) {
    // This is what sets advance apart from move: the time counts as passed, and then the clock is
    // shifted in the same way.
    clocks.passed = clocks.passed + by;
    move(by);
}
void WallClock::move(TimeSpan by) {
    if (clocks.now)
        clocks.now = *clocks.now + by;
    else
        clocks.ahead = clocks.ahead + by;
}
TimeSpan WallClock::passed() {
    // With a clock set by hand only advance makes time pass; the machine's own time is left out.
    if (clocks.now) return clocks.passed;
    timespec since{};
    clock_gettime(CLOCK_BOOTTIME, &since);  // which counts the machine's sleep too
    return clocks.passed + TimeSpan{since.tv_sec * TimeSpan::ticksPerSecond + since.tv_nsec / 100};
}
void WallClock::followSystem() {
    clocks.now.reset();
    // Earlier shifts and advances are forgotten as well.
    clocks.ahead = clocks.passed = {};
}

TimeSpan TimeZone::offset(DateTime moment) { return clocks.offset ? *clocks.offset : systemOffset(moment); }
// Tries the offsets in force a day before and a day after, so that a change of the clocks near
// this time lies between the two.
DateTime TimeZone::toUtc(DateTime local) {
    // A time that comes twice is the first; one that the clocks jump over happens when they have jumped.
    const DateTime before = local - offset(local - TimeSpan::fromDays(1));
    const DateTime after = local - offset(local + TimeSpan::fromDays(1));
    // Say the offset goes from +1 to +2 hours at 02:00. For 10:00 that day, `before` is 09:00 UTC
    // and reads back as 11:00, while `after`, 08:00 UTC, reads back right and is taken. For 02:30
    // neither reads back, so `before`, 01:30 UTC, stays and shows as 03:30.
    return TimeZone::local(before) != local && TimeZone::local(after) == local ? after : before;
}
void TimeZone::set(TimeSpan offset) { clocks.offset = offset; }
void TimeZone::followSystem() { clocks.offset.reset(); }

}  // namespace TorqEngine
