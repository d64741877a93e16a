#pragma once

#include <cstdint>

// The part of the SaveManager that keeps the waits between rewards, which run on while the game is closed, and the log-in days.
class RewardSave {
public:
    static constexpr int LOGIN_DATE_COUNT_DEFAULT = -10;  // no day has been counted yet

    int64_t GetSpinWheelWaitTicks() const;  // below 1 the wheel is open
    bool IsSpinWheelOpen() const;           // also where the device's clock was set back
    int SpinWheelAvailableSpins() const;
    void LockDownSpinWheel();
    void DecreaseSpinWheelAvailableSpins();  // the last one locks the wheel, and its spins are full again

    bool IsSongVideoAdAvailable() const;
    void ResetSongVideoAdTimer();  // the wait begins
    void ClearSongVideoAdTimer();

    int64_t GetPlayerLogInDateTicks() const { return m_PlayerLogInDateTicks; }  // local time
    int GetPlayerLogInDateCount() const { return m_PlayerLogInDateCount; }
    void SavePlayerLogInDateTicks(int64_t ticks);
    void SavePlayerLogInDateCount(int dayCount);

    int64_t FirstPlayTimestamp() const;  // UTC ticks; 0 before it is set
    void SetUserFirstPlayTimestamp();    // only the first time

protected:
    void LoadPlayerLogInDate();

private:
    int64_t m_PlayerLogInDateTicks = 0;
    int m_PlayerLogInDateCount = LOGIN_DATE_COUNT_DEFAULT;
};
