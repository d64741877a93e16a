#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A length of time in ticks of 100 ns. Sums stop at some 14,000 years, so that a damaged save can't overflow them.
struct TimeSpan {
    static constexpr int64_t TicksPerSecond = 10'000'000, TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute, TicksPerDay = 24 * TicksPerHour;

    int64_t ticks = 0;

    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromMinutes(hours * 60); }
    static TimeSpan FromDays(double days) { return FromHours(days * 24); }

    double TotalSeconds() const { return static_cast<double>(ticks) / TicksPerSecond; }
    double TotalMinutes() const { return static_cast<double>(ticks) / TicksPerMinute; }
    // Its parts, as a countdown shows them.
    int Days() const { return static_cast<int>(ticks / TicksPerDay); }
    int Hours() const { return static_cast<int>(ticks / TicksPerHour % 24); }
    int Minutes() const { return static_cast<int>(ticks / TicksPerMinute % 60); }
    int Seconds() const { return static_cast<int>(ticks / TicksPerSecond % 60); }

    TimeSpan operator+(TimeSpan other) const;
    TimeSpan operator-(TimeSpan other) const;
    auto operator<=>(const TimeSpan&) const = default;
};

// What a calendar and a clock show, in ticks since 1 January of the year 1. It knows no zone: UTC or local is the holder's
// to know. Ticks outside the years 1 to 9999 count as the nearest inside.
struct DateTime {
    static constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000, MaxTicks = 3'155'378'975'999'999'999;

    int64_t ticks = 0;

    // None where there is no such day or time.
    static std::optional<DateTime> From(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

    int Year() const;
    int Month() const;  // from 1
    int Day() const;    // from 1
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    TimeSpan TimeOfDay() const;
    DateTime Date() const { return *this - TimeOfDay(); }  // its midnight

    std::string Format(std::string_view pattern) const;  // as ICU reads it, in English: "yyyy-MM-dd HH:mm:ss"

    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const;
    TimeSpan operator-(DateTime other) const;
    auto operator<=>(const DateTime&) const = default;
};

// The wall clock, read once a frame and around a pause. On a device it is the system's; headless it moves with the frames.
namespace Clock {
DateTime UtcNow();
DateTime LocalNow();
DateTime ToLocal(DateTime utc);
DateTime ToUtc(DateTime local);  // a time that the clocks skip or repeat is read as before their change
TimeSpan UntilLocalMidnight();   // really to wait: up to 25 hours on the day on which the clocks go back

double SteadySeconds();  // of the machine, from any beginning; on any thread. For pacing and measuring, never for play
DateTime SystemUtc();    // at this very moment, whatever was set
void Set(DateTime utc);  // from its next reading on, and then it moves with the frames
void SetZone(std::string_view name);  // "Europe/Helsinki"; empty for the system's
void BeginFrame();
}  // namespace Clock
