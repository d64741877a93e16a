/*
 * Does calendar arithmetic on ticks and holds a wall clock that stands still between two calls of
 * BeginFrame. Dates are taken apart by std::chrono, while ICU writes them as text and knows the
 * offsets of the zones. Operands are bounded before they are added or subtracted, so that damaged
 * values can't overflow. What is local is worked out from the UTC reading each time, through the
 * one zone kept here.
 */
#include "engine/time/date_time.h"

#include <unicode/basictz.h>
#include <unicode/gregocal.h>
#include <unicode/smpdtfmt.h>

#include <chrono>

namespace chrono = std::chrono;

namespace {
// Half of the range, so that the sum or difference of two bounded spans still fits into 64 bits.
constexpr int64_t LongestSpan = std::numeric_limits<int64_t>::max() / 2, TicksPerMillisecond = 10'000;
using Ticks = chrono::duration<int64_t, std::ratio<1, TimeSpan::TicksPerSecond>>;

struct WallClock {
    DateTime now;
    std::optional<DateTime> setTo;  // none: it follows the system
    // Time::RealUnits() when the clock was set, from which BeginFrame counts on.
    int64_t setAtUnits = 0;
    std::unique_ptr<icu::TimeZone> zone;
};
PerRun<WallClock> wallClock;

int64_t Bounded(TimeSpan span) { return Clamp(span.ticks, -LongestSpan, LongestSpan); }
int64_t Bounded(DateTime time) { return Clamp<int64_t>(time.ticks, 0, DateTime::MaxTicks); }

Ticks SinceUnixEpoch(DateTime time) { return Ticks(Bounded(time) - DateTime::UnixEpochTicks); }
// Rounds down and not towards zero: the last tick before 1970 belongs to 31 December 1969, where a
// plain division would give 1 January 1970.
chrono::sys_days DayOf(DateTime time) { return chrono::sys_days(chrono::floor<chrono::days>(SinceUnixEpoch(time))); }
UDate ToIcu(DateTime time) { return static_cast<UDate>(chrono::floor<chrono::milliseconds>(SinceUnixEpoch(time)).count()); }

// The system's zone is looked up at the first need and then kept. SetZone with an empty name
// clears it, so that the next call looks again.
const icu::BasicTimeZone& Zone() {
    if (!wallClock->zone) wallClock->zone.reset(icu::TimeZone::detectHostTimeZone());
    return static_cast<const icu::BasicTimeZone&>(*wallClock->zone);  // all of ICU's zones are
}
}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    const auto longest = static_cast<double>(LongestSpan);
    // NaN and values beyond 64 bits must be gone before llround, which has no defined result for
    // them. As a double, LongestSpan rounds up to 2^62, one more than it is, so the rounded number
    // is bounded once more.
    return {std::isnan(seconds) ? 0 : Bounded(TimeSpan{std::llround(Clamp(seconds * TicksPerSecond, -longest, longest))})};
}

TimeSpan TimeSpan::operator+(TimeSpan other) const { return {Bounded(*this) + Bounded(other)}; }
TimeSpan TimeSpan::operator-(TimeSpan other) const { return {Bounded(*this) - Bounded(other)}; }

std::optional<DateTime> DateTime::From(int year, int month, int day, int hour, int minute, int second) {
    const auto within = [](int value, int lowest, int highest) { return value >= lowest && value <= highest; };
    // Checked before chrono sees them, since its month and day hold reliably only 0 to 255. What
    // depends on the month, such as 30 February, is left to date.ok().
    if (!within(year, 1, 9999) || !within(month, 1, 12) || !within(day, 1, 31)) return {};
    const auto date = chrono::year(year) / month / day;
    if (!date.ok() || !within(hour, 0, 23) || !within(minute, 0, 59) || !within(second, 0, 59)) return {};
    const Ticks time = chrono::sys_days(date).time_since_epoch() + chrono::seconds(hour * 3600 + minute * 60 + second);
    return DateTime{UnixEpochTicks + time.count()};
}

int DateTime::Year() const { return static_cast<int>(chrono::year_month_day(DayOf(*this)).year()); }
int DateTime::Month() const { return static_cast<int>(unsigned(chrono::year_month_day(DayOf(*this)).month())); }
int DateTime::Day() const { return static_cast<int>(unsigned(chrono::year_month_day(DayOf(*this)).day())); }
// Tick 0 is a midnight and bounded ticks are never negative, so the remainder is the time since
// midnight.
TimeSpan DateTime::TimeOfDay() const { return {Bounded(*this) % TimeSpan::TicksPerDay}; }

std::string DateTime::Format(std::string_view pattern) const {
    UErrorCode error = U_ZERO_ERROR;
    icu::GregorianCalendar calendar(*icu::TimeZone::getGMT(), error);
    calendar.setGregorianChange(U_DATE_MIN, error);  // or days before 1582 are Julian
    icu::SimpleDateFormat format(icu::UnicodeString::fromUTF8(pattern), icu::Locale::getEnglish(), error);
    format.setCalendar(calendar);
    icu::UnicodeString units;
    std::string text;
    return U_FAILURE(error) ? text : format.format(ToIcu(*this), units).toUTF8String(text);
}

// The inner bounds keep the sum below 7.8e18, which 64 bits can hold; the outer one brings it back
// into the years 1 to 9999.
DateTime DateTime::operator+(TimeSpan span) const { return {Bounded(DateTime{Bounded(*this) + Bounded(span)})}; }
// Bounded before the sign is turned, because the lowest 64-bit number has no positive counterpart.
DateTime DateTime::operator-(TimeSpan span) const { return *this + TimeSpan{-Bounded(span)}; }
TimeSpan DateTime::operator-(DateTime other) const { return {Bounded(*this) - Bounded(other)}; }

DateTime Clock::UtcNow() { return wallClock->now; }
DateTime Clock::LocalNow() { return ToLocal(UtcNow()); }

DateTime Clock::ToLocal(DateTime utc) {
    int32_t standard = 0, summer = 0;
    UErrorCode error = U_ZERO_ERROR;
    // The false says that the time is UTC. Both offsets come in milliseconds and must be added:
    // 7,200,000 and 3,600,000 make the three hours of a summer in Helsinki.
    Zone().getOffset(ToIcu(utc), false, standard, summer, error);
    return utc + TimeSpan{(standard + summer) * TicksPerMillisecond};
}

DateTime Clock::ToUtc(DateTime local) {
    int32_t standard = 0, summer = 0;
    UErrorCode error = U_ZERO_ERROR;
    // FORMER, for skipped and for repeated times, takes the offset from before the change. When
    // Helsinki's clocks jump from 3:00 to 4:00, 3:30 is read with two hours, as 1:30 UTC, which is
    // 4:30 by the new time.
    Zone().getOffsetFromLocal(ToIcu(local), UCAL_TZ_LOCAL_FORMER, UCAL_TZ_LOCAL_FORMER, standard, summer, error);
    return local - TimeSpan{(standard + summer) * TicksPerMillisecond};
}

// Subtracts in UTC, since the difference of two local times would miss a change of the clocks in
// between.
TimeSpan Clock::UntilLocalMidnight() { return ToUtc(LocalNow().Date() + TimeSpan::FromDays(1)) - UtcNow(); }

double Clock::SteadySeconds() { return chrono::duration<double>(chrono::steady_clock::now().time_since_epoch()).count(); }

DateTime Clock::SystemUtc() {
    return {DateTime::UnixEpochTicks + chrono::floor<Ticks>(chrono::system_clock::now().time_since_epoch()).count()};
}

void Clock::Set(DateTime utc) {
    wallClock->setTo = utc;
    wallClock->setAtUnits = Time::RealUnits();
}

void Clock::SetZone(std::string_view name) {
    wallClock->zone.reset(name.empty() ? nullptr : icu::TimeZone::createTimeZone(icu::UnicodeString::fromUTF8(name)));
    // ICU answers a name that it doesn't know with its unknown zone and not with null, so only
    // this comparison finds it.
    if (wallClock->zone && *wallClock->zone == icu::TimeZone::getUnknown()) Log::Fault("unknown time zone ", name);
}

void Clock::BeginFrame() {
    if (wallClock->setTo) {
        // Real units count frames, so a set clock goes on in a pause too. Set at 600,000 units and
        // read at 900,000, it shows one second more.
        wallClock->now = *wallClock->setTo + TimeSpan::FromSeconds(Time::ToSeconds(Time::RealUnits() - wallClock->setAtUnits));
    } else {
        wallClock->now = SystemUtc();
    }
}
