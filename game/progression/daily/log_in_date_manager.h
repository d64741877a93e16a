#pragma once

#include "engine/objects/component.h"
#include "engine/time/date_time.h"

// Whether today's present is still to be collected, and which of the seven it is. Days are those of the device's calendar;
// it watches that, so midnight counts on every screen and after any time in the background.
class LogInDateManager : public SingletonComponent<LogInDateManager> {
public:
    static constexpr int DaysInCycle = 7;

    Event<> onRewardDue;  // a new day has brought one while the game runs

    void Initialize();    // from the save and the clock
    void ReadCalendar();  // from the save: another device may have collected the present that is offered here
    bool IsDailyRewardEnabled() const;
    bool IsNextDayLogIn() const { return m_IsNextDayLogIn; }  // a reward is due
    int DayCount() const { return m_DayCount; }               // that reward's day, else the last one collected; below 1: none
    DateTime GetCurrentDateTime() const;                      // of the day in question
    void SaveLogInDate();                                     // the due reward is collected

protected:
    void OnFrame() override;

private:
    std::optional<DateTime> m_Now;  // stands still until the next Initialize
    int m_DayCount = 0;
    bool m_IsNextDayLogIn = false;
};
