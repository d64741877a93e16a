/*
 * Reports practice runs, challenges, missions and level-ups. Events without parameters of their
 * own still use Send, so that the table can add what describes the moment, and the mission events
 * share SendMission.
 */
#pragma once

#include "game/analytics/events/event_family.h"
#include "game/music/theory/note.h"
#include "game/types/level_type.h"

struct PlayerMissionScaleKeyData;

// Practice runs, challenges, missions and the player's level.
class PracticeEvents : protected EventFamily {
public:
    void SendPracticeCompletedEvent() { Send("PracticeCompleted"); }
    void SendDailyChallengeStartedEvent() { Send("DailyChallengeStarted"); }
    void SendDailyChallengeCompletedEvent() { Send("DailyChallengeCompleted"); }
    void SendWeeklyChallengeRewardEvent(int challengeId, EPriceType rewardType, int rewardAmount, int rewardTotal);
    void SendPlayerMissionPlayEvent(ELevelType theme, ESongDifficulty difficulty, ScaleType scaleType, Note scaleKey, int count) {
        // The braces fill Mission by position, so this order must follow its fields.
        SendMission("PlayerMissionPlay", {theme, difficulty, scaleType, scaleKey, count});
    }
    void SendPlayerMissionIncreasedEvent(const PlayerMissionScaleKeyData& missionData);
    void SendPlayerLevelUpEvent() { Send("LevelUp"); }

private:
    // Bundles one mission's report; the designated initializers in the source file also depend on
    // this field order.
    struct Mission {
        ELevelType theme;
        ESongDifficulty difficulty;
        ScaleType scaleType;
        Note scaleKey;
        int count;
    };

    void SendMission(Text name, const Mission& mission);
};
