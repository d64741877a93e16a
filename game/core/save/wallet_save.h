#pragma once

#include <optional>

#include "engine/time/date_time.h"

// The part of the SaveManager that keeps level, wallet and hearts.
class WalletSave {
public:
    int PlayerLevel() const;
    int PlayerExp() const;
    void SavePlayerLevel(int level);
    void SavePlayerExp(int exp);
    void ValidatePlayerLevel();  // up or down to what the experience reaches

    // ---- Whoever sells checks the price. A balance that is below 0 all the same, as in a damaged save, reads as 0.
    int PlayerStars() const;
    int PlayerCoins() const;
    int PlayerDiamonds() const;
    void AddPlayerStars(int value);
    void AddPlayerCoins(int value);
    void RemovePlayerCoins(int value);
    void AddPlayerDiamonds(int value);  // tells the trophy road
    void RemovePlayerDiamonds(int value);

    // Earned and not yet paid; never below 0.
    int OwedExp() const;
    int OwedDiamonds() const;
    void AddOwedExp(int value);
    void AddOwedDiamonds(int value);

    bool IsReceivedStarterPackStudyMode() const;
    void SetReceivedStarterPackStudyMode();
    void RefreshStudyModeStarterPack();  // pays a teacher's or pupil's bonus, once

    // ---- Hearts
    int PlayerHearts() const;
    bool IsFullHearts() const;
    void ResetPlayerHearts();  // to full
    void AddPlayerHearts(int value);
    void RemovePlayerHearts(int value);

    void ActivateHeartTimer();     // on while hearts are missing; one that runs keeps its time, also over a restart
    void SetHeartIncreaseTime();   // the next heart is due a whole interval from now
    void SetHeartTimerFinished();  // one heart, and one more for each whole interval since it was due
    void SaveHeartTimer();
    int GetHeartTimerTotalSeconds() const;  // below 0 when overdue
    void StartHeartTimeProgressPause();     // the timer stands still inside a level
    void FinishHeartTimeProgressPause();

protected:
    void LoadHeartTimer();

private:
    DateTime m_HeartIncreaseTime;  // UTC
    bool m_HeartTimerEnabled = false;
    std::optional<TimeSpan> m_FrozenHeartTime;  // what was left when the timer was stopped
};
