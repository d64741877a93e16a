/*
 * Reports weekly rewards and the progress of player missions. Mission data is first reduced to a
 * Mission with one difficulty and one count, which SendMission then turns into readable
 * parameters.
 */
#include "game/analytics/events/practice_events.h"

#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/missions/player_mission_scale_key_data.h"

void PracticeEvents::SendWeeklyChallengeRewardEvent(int challengeId, EPriceType rewardType, int rewardAmount, int rewardTotal) {
    // A reward of nothing is no event.
    if (rewardAmount == 0) return;
    Send(
        "WeeklyChallengeReward",
        {{"ChallengeId", challengeId}, {"RewardType", rewardType}, {"RewardAmount", rewardAmount}, {"RewardTotal", rewardTotal}});
}

void PracticeEvents::SendPlayerMissionIncreasedEvent(const PlayerMissionScaleKeyData& missionData) {
    // The reached difficulty can be Max, which is no real level, so the reported one is capped at
    // Hard. The count starts as ce and is replaced by cm for Medium or ch for Hard; at Max the cap
    // therefore selects ch as well.
    const ESongDifficulty reached = missionData.GetCurrentMissionDifficulty();
    Mission mission{.theme = static_cast<ELevelType>(missionData.th),
                    .difficulty = std::min(reached, ESongDifficulty::Hard),
                    .scaleType = static_cast<ScaleType>(missionData.st),
                    .scaleKey = static_cast<Note>(missionData.sk),
                    .count = missionData.ce};
    if (mission.difficulty == ESongDifficulty::Medium) mission.count = missionData.cm;
    if (mission.difficulty == ESongDifficulty::Hard) mission.count = missionData.ch;
    SendMission("PlayerMissionProgress", mission);
    // Tests the uncapped value, since the mission's own never exceeds Hard. A finished mission
    // thus sends progress first, then completion.
    if (reached == ESongDifficulty::Max) SendMission("PlayerMissionCompleted", mission);
}

void PracticeEvents::SendMission(Text name, const Mission& mission) {
    Send(name, {{"Theme", PracticeModeManager::Instance()->GetGameTypeDescription(mission.theme)},
                {"Difficulty", mission.difficulty},
                {"Scale", NoteManager::Instance()->GetScaleTypeText(mission.scaleType)},
                {"Key", NoteManager::GetScaleKeyText(mission.scaleKey)},
                {"Count", mission.count}});
}
