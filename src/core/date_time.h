#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace TorqEngine {

// A length of time in ticks of 100 ns. All arithmetic stops at the limits instead of wrapping.
struct TimeSpan {
    static constexpr std::int64_t ticksPerSecond = 10'000'000;

    std::int64_t ticks = 0;

    static constexpr TimeSpan minimum() { return {INT64_MIN}; }
    static constexpr TimeSpan maximum() { return {INT64_MAX}; }
    static TimeSpan fromMilliseconds(double milliseconds);
    static TimeSpan fromSeconds(double seconds);
    static TimeSpan fromMinutes(double minutes) { return fromSeconds(minutes * 60); }
    static TimeSpan fromHours(double hours) { return fromSeconds(hours * 3600); }
    static TimeSpan fromDays(double days) { return fromSeconds(days * 86400); }

    double totalMilliseconds() const { return static_cast<double>(ticks) / 1e4; }
    double totalSeconds() const { return static_cast<double>(ticks) / 1e7; }
    double totalMinutes() const { return totalSeconds() / 60; }
    double totalHours() const { return totalSeconds() / 3600; }
    double totalDays() const { return totalSeconds() / 86400; }

    // The parts that a clock would show; all of them are negative in a negative span.
    int days() const { return static_cast<int>(ticks / (86400 * ticksPerSecond)); }
    int hours() const { return static_cast<int>(ticks / (3600 * ticksPerSecond) % 24); }
    int minutes() const { return static_cast<int>(ticks / (60 * ticksPerSecond) % 60); }
    int seconds() const { return static_cast<int>(ticks / ticksPerSecond % 60); }
    int milliseconds() const { return static_cast<int>(ticks / 10'000 % 1000); }

    // "[-][d.]hh:mm:ss[.fffffff]"
    std::string toString() const;
    static std::optional<TimeSpan> parse(std::string_view text);

    friend TimeSpan operator+(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a, TimeSpan b);
    TimeSpan operator-() const { return TimeSpan{} - *this; }
    friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;
};

// A moment, always in UTC: ticks of 100 ns since the first day of year 1. The minimum means never, the maximum for
// ever. Whoever needs local days or hours asks the `TimeZone`.
struct DateTime {
    std::int64_t ticks = 0;

    static constexpr DateTime minimum() { return {0}; }
    static constexpr DateTime maximum() { return {3'155'378'975'999'999'999}; }
    static DateTime of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);
    static DateTime fromUnixSeconds(double seconds);
    double unixSeconds() const;

    int year() const;
    int month() const;
    int day() const;
    int hour() const { return static_cast<int>(ticks / (3600 * TimeSpan::ticksPerSecond) % 24); }
    int minute() const { return static_cast<int>(ticks / (60 * TimeSpan::ticksPerSecond) % 60); }
    int second() const { return static_cast<int>(ticks / TimeSpan::ticksPerSecond % 60); }
    int millisecond() const { return static_cast<int>(ticks / 10'000 % 1000); }
    int dayOfWeek() const;  // 0 is Sunday
    DateTime date() const;  // the same day at midnight

    // "2024-05-01T12:00:00", with a fraction only where there is one. Reads the same, with or without "Z", a zone such
    // as "+09:00", the seconds or the time of day.
    std::string toString() const;
    static std::optional<DateTime> parse(std::string_view text);

    friend DateTime operator+(DateTime moment, TimeSpan span);
    friend DateTime operator-(DateTime moment, TimeSpan span);
    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return {a.ticks - b.ticks}; }
    friend constexpr auto operator<=>(DateTime, DateTime) = default;
};

// The device's clock, which the player can set. Headless runs and tests set it by hand; it then stands still until it
// is moved.
class WallClock {
public:
    static DateTime now();
    static void set(DateTime now);
    static void advance(TimeSpan by);  // time passes; a running clock runs on from there
    static void move(TimeSpan by);     // as the player does it: no time passes
    static TimeSpan passed();          // counts on from some start, whatever the clock is set to
    static void followSystem();
};

// The device's time zone, needed where a rule speaks of local days and where the player reads a time.
class TimeZone {
public:
    static TimeSpan offset(DateTime moment);
    // The moment moved by the offset, to read its calendar parts: local(m).hour().
    static DateTime local(DateTime moment) { return moment + offset(moment); }
    // The moment at which a local date and time happens.
    static DateTime toUtc(DateTime local);
    static void set(TimeSpan offset);
    static void followSystem();
};

}  // namespace TorqEngine
