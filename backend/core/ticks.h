#pragma once

#include <chrono>
#include <cstdint>

// The backend's time: 100 ns since the year 1, in UTC.
namespace Ticks {
inline constexpr int64_t Second = 10'000'000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;
inline constexpr int64_t UnixEpoch = 621'355'968'000'000'000;

inline int64_t OfSystem() {
    return UnixEpoch + std::chrono::nanoseconds(std::chrono::system_clock::now().time_since_epoch()).count() / 100;
}

inline std::chrono::sys_days DayOf(int64_t ticks) { return std::chrono::sys_days(std::chrono::days((ticks - UnixEpoch) / Day)); }
}  // namespace Ticks
