#pragma once

#include "game/core/stand_in.h"
#include "game/types/music_types.h"

struct SequencerSong;

class PracticeModeManager : public ResidentStandIn<PracticeModeManager> {
public:
    ESongDifficulty currentDifficulty = ESongDifficulty::Easy;

    virtual const SequencerSong* PracticeSong() const { return nullptr; }  // of the run that was made last
};

class DailyChallengeManager : public ResidentStandIn<DailyChallengeManager> {
public:
    bool isDailyChallenge = false;  // its run is being played
    bool isWaitingWeeklyChallengeReward = false;

    virtual void RefreshWeeklyChallengeReward() {}
    bool IsWaitingWeeklyChallengeReward() const { return isWaitingWeeklyChallengeReward; }
    virtual void ShowWeeklyChallengeReward() { isWaitingWeeklyChallengeReward = false; }
};

class PracticeModePopUp : public PopUpStandIn<PracticeModePopUp> {
public:
    virtual void ShowPopUp() { isOpen = true; }
};
