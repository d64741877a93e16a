#pragma once

#include "engine/objects/component.h"
#include "engine/time/date_time.h"

// The local date and time at which this session began: the daily rewards count it as today, even past midnight.
class TimeManager : public SingletonComponent<TimeManager> {
public:
    void GetTime() { m_DateTime = Clock::LocalNow(); }  // once, at start-up

    bool IsTimeAvailable() const { return m_DateTime.has_value(); }
    DateTime MyDateTime() const { return m_DateTime.value_or(Clock::LocalNow()); }

private:
    std::optional<DateTime> m_DateTime;
};
