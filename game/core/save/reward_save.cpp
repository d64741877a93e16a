/*
 * Keeps waiting times, wheel spins and login data in the save. A timer stores the moment at which
 * it ends, in UTC, and is judged by what is left until then. Login values are also held in
 * members, which the Save methods update together with the save.
 */
#include "game/core/save/reward_save.h"

#include "game/core/context/tuner.h"
#include "game/core/save/saved.h"

namespace {
// A time that was never stored counts as now, so about nothing is left to wait.
int64_t TicksUntil(const Saved& time) { return (time.Find<DateTime>().value_or(Clock::UtcNow()) - Clock::UtcNow()).ticks; }
DateTime InMinutes(int minutes) { return Clock::UtcNow() + TimeSpan::FromMinutes(minutes); }

// Also where more is left than it ever lasts: then the clock was set back.
bool IsOver(int64_t wait, int minutes) { return wait < 1 || wait > TimeSpan::FromMinutes(minutes).ticks; }
}  // namespace

int64_t RewardSave::GetSpinWheelWaitTicks() const { return TicksUntil(Saved("SpinWheelWaitStartTime")); }
void RewardSave::LockDownSpinWheel() { Saved("SpinWheelWaitStartTime").Set(InMinutes(Tuner::Instance()->spinWheelWaitMinutes)); }

bool RewardSave::IsSpinWheelOpen() const { return IsOver(GetSpinWheelWaitTicks(), Tuner::Instance()->spinWheelWaitMinutes); }

int RewardSave::SpinWheelAvailableSpins() const {
    const int most = Tuner::Instance()->spinWheelAvailableSpins;
    // Without a stored number all spins are there; a stored 0 still gives 1.
    return std::clamp(Saved("SpinWheelAvailableSpins").Find<int>().value_or(most), 1, most);
}

void RewardSave::DecreaseSpinWheelAvailableSpins() {
    const int spins = SpinWheelAvailableSpins();
    const bool wasLast = spins <= 1;
    if (wasLast) LockDownSpinWheel();
    // The last spin starts the wait and refills at once: with 3 spins the number goes 3, 2, 1 and
    // back to 3.
    Saved("SpinWheelAvailableSpins").Set(wasLast ? Tuner::Instance()->spinWheelAvailableSpins : spins - 1);
}

bool RewardSave::IsSongVideoAdAvailable() const {
    return IsOver(TicksUntil(Saved("SongVideoAdTimeSingle")), Tuner::Instance()->songVideoWaitMinutes);
}

void RewardSave::ResetSongVideoAdTimer() {
    Saved("SongVideoAdTimeSingle").Set(InMinutes(Tuner::Instance()->songVideoWaitMinutes));
}
void RewardSave::ClearSongVideoAdTimer() { Saved("SongVideoAdTimeSingle").Set(Clock::UtcNow()); }

void RewardSave::LoadPlayerLogInDate() {
    const auto date = Saved("PlayerLogInDate").Find<DateTime>();
    m_PlayerLogInDateTicks = date.value_or(Clock::LocalNow()).ticks;
    if (!date) SavePlayerLogInDateTicks(m_PlayerLogInDateTicks);

    const int dayCount = Saved("PlayerLogInDateCount").Int();
    // The default is held in the member but not written to the save.
    m_PlayerLogInDateCount = dayCount < 1 ? LOGIN_DATE_COUNT_DEFAULT : dayCount;
}

void RewardSave::SavePlayerLogInDateTicks(int64_t ticks) { Saved("PlayerLogInDate").Set(m_PlayerLogInDateTicks = ticks); }
void RewardSave::SavePlayerLogInDateCount(int dayCount) { Saved("PlayerLogInDateCount").Set(m_PlayerLogInDateCount = dayCount); }

int64_t RewardSave::FirstPlayTimestamp() const { return Saved("FirstPlayTimestamp").Find<DateTime>().value_or(DateTime{}).ticks; }

void RewardSave::SetUserFirstPlayTimestamp() {
    // Zero ticks stand for no stored time, so the first moment is not overwritten later.
    if (FirstPlayTimestamp() == 0) Saved("FirstPlayTimestamp").Set(Clock::UtcNow());
}
