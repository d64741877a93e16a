#pragma once

#include "engine/objects/component.h"
#include "engine/time/date_time.h"

// The local date and time that the daily rewards count as now.
class TimeManager : public SingletonComponent<TimeManager> {
public:
    void GetTime() { m_DateTime = Clock::LocalNow(); }  // at start-up, and when they turn to another day

    DateTime MyDateTime() const { return m_DateTime.value_or(Clock::LocalNow()); }

private:
    std::optional<DateTime> m_DateTime;
};
