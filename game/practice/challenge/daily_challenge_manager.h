#pragma once

#include "engine/objects/component.h"
#include "game/economy/purchase/wallet.h"
#include "game/practice/challenge/challenge_schedule.h"

// The practice run that the backend sets for each day, and the reward of each week: its share for the days that were played.
class DailyChallengeManager : public SingletonComponent<DailyChallengeManager> {
public:
    bool isDailyChallenge = false;  // its run is being played

    void Init();  // reads the schedule, once the backend has sent one
    bool IsInitialized() const { return m_IsInitialized; }
    bool IsDataReady() const { return m_IsInitialized && m_IsValidServerData; }
    bool IsValidServerData() const;  // and the game is connected

    // ---- Today, as of the last OnRefresh
    void OnRefresh();
    bool IsCurrentValidChallenge() const;
    bool IsNextValidChallenge() const;
    bool IsCurrentDailyChallengeCompleted() const;
    int CurrentWeeklyChallengeId() const { return m_WeekId; }       // -1 for none
    int CurrentWeeklyChallengeDayIndex() const { return m_Today; }  // -1 before the week begins
    int CurrentWeeklyChallengeDayCount() const;
    bool IsDayCompleted(int day) const;  // of the current week
    EPriceType WeeklyChallengeRewardType() const;
    int CurrentWeeklyChallengeReward() const;  // what can still be won
    std::optional<PracticePreset> CurrentChallenge() const;

    bool StartChallenge();  // false where today has no run
    void SetCurrentDailyChallengeCompleted();

    // ---- The reward
    void RefreshWeeklyChallengeReward();
    bool IsWaitingWeeklyChallengeReward() const { return IsDataReady() && m_Reward; }
    void ShowWeeklyChallengeReward();  // pays it
    static int CalculateWeeklyChallengeReward(int total, int days, int failedDays);

private:
    struct WeeklyChallengeReward {
        int challengeId;
        Price share;  // for the days that were played
        int total;
    };

    Routine Initialize();
    void CheckAndFixOldSaveData() const;
    const ChallengeWeek* FindWeek(int id) const;
    bool PrepareWeeklyChallengeReward(const ChallengeWeek& week);

    std::vector<ChallengeWeek> m_Weeks;
    std::optional<WeeklyChallengeReward> m_Reward;
    int m_WeekId = -1, m_Today = -1;
    bool m_IsInitialized = false, m_IsValidServerData = false;
};
