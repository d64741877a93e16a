/*
 * Works out from the saved count, the saved date and the device's clock whether a present is due
 * and which day it is. Initialize freezes the clock in m_Now, ReadCalendar compares it with the
 * save, and SaveLogInDate writes the outcome back. The reward data has to be loaded first, since
 * an empty list counts as disabled.
 */
#include "game/progression/daily/log_in_date_manager.h"

#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "game/progression/daily/daily_rewards_manager.h"
#include "game/progression/daily/daily_rewards_pop_up.h"

COMPONENT(LogInDateManager, Component)

namespace {
const LoadingStepRow load({.state = ELoadingState::DailyRewards, .start = [] {
                               DailyRewardsManager::Instance()->LoadData();
                               LogInDateManager::Instance()->Initialize();
                           }});

const ReconnectionRow reconnection({.turn = EReconnection::LogInDate,
                                    .load = [] { LogInDateManager::Instance()->ReadCalendar(); }});
}  // namespace

void LogInDateManager::OnFrame() {
    // Any difference counts, so a clock that is set back also leads to a new reading.
    if (Clock::LocalNow().Date() == GetCurrentDateTime().Date()) return;
    if (m_IsNextDayLogIn && IsAnyShowing<DailyRewardsPopUp>()) return;  // a present that is being handed over keeps its day
    Initialize();
    if (m_IsNextDayLogIn) onRewardDue.Raise();
}

void LogInDateManager::Initialize() {
    m_Now = Clock::LocalNow();
    ReadCalendar();
}

void LogInDateManager::ReadCalendar() {
    SaveManager& save = *SaveManager::Instance();
    m_DayCount = save.GetPlayerLogInDateCount();
    const int daysSince = (GetCurrentDateTime().Date() - DateTime{save.GetPlayerLogInDateTicks()}.Date()).Days();
    // Collected under a clock that was far ahead: the next present must not wait for that date to come. A clock from before the
    // first play is wrong itself, as after an empty battery.
    const bool wasAhead = daysSince < -DaysInCycle && Clock::UtcNow().ticks > save.FirstPlayTimestamp();
    // daysSince keeps its old negative value, so nothing comes due now. The next reading today
    // gives 0, and tomorrow's gives 1.
    if (wasAhead) save.SavePlayerLogInDateTicks(GetCurrentDateTime().ticks);
    const bool isFirst = m_DayCount < 1;
    m_IsNextDayLogIn = IsDailyRewardEnabled() && (isFirst || daysSince >= 1);
    if (!m_IsNextDayLogIn) return;
    // Count 3 and one day since gives day 4. Two days since, or a count of 7, starts again at day
    // 1.
    const bool goesOn = !isFirst && daysSince == 1 && m_DayCount < DaysInCycle;
    m_DayCount = goesOn ? m_DayCount + 1 : 1;
}

bool LogInDateManager::IsDailyRewardEnabled() const {
    return Tuner::Instance()->enableDailyReward && !DailyRewardsManager::Instance()->DataArray().empty();
}

DateTime LogInDateManager::GetCurrentDateTime() const { return m_Now.value_or(Clock::LocalNow()); }

void LogInDateManager::SaveLogInDate() {
    SaveManager::Instance()->SavePlayerLogInDateCount(m_DayCount);
    // Saves the frozen date, not the live one: a present collected just after midnight belongs to
    // the day before, and the new day's can still come due.
    SaveManager::Instance()->SavePlayerLogInDateTicks(GetCurrentDateTime().ticks);
    m_IsNextDayLogIn = false;
}
