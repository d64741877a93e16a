#pragma once

#include "engine/objects/component.h"
#include "game/progression/missions/player_mission_scale_key_data.h"

struct SequencerSong;

// Counts finished levels and practice runs towards the missions, and catches up with a history that was never counted.
class PlayerMissionManager : public SingletonComponent<PlayerMissionManager> {
public:
    using Missions = PlayerMissionScaleKeyData::List;

    int missionDifficultyRepeatScaleKey = 5;  // completions that end a stage
    bool isPlayerMissionRun = false;          // a run that was started from the list is under way

    void Init();
    bool IsReady() const { return !m_Rebuilding.IsRunning(); }

    void AddCurrentPracticeRun();
    void AddCurrentCustomSongPackLevel();
    const Missions& ScaleKeyMissionIncreases() const { return m_Increases; }  // which of these advanced at their stage

    void PrepareNextRun() const;  // of the mission that has just been played, at the stage that it has reached

    Missions ScaleKeyMissions() const;  // as the save has them
    int GetCurrentMissionCount(ELevelType theme, ESongDifficulty difficulty, ScaleType scaleType, Note scaleKey) const;  // or -1

private:
    void Count(const std::vector<ELevelType>& themes, ScaleType scaleType, Note scaleKey, ESongDifficulty difficulty);
    // Gives the mission where it has advanced at its stage.
    const PlayerMissionScaleKeyData* AddScaleKeyMissionData(Missions& list, PlayerMissionScaleKeyData mission, ESongDifficulty);
    void SaveScaleKeyMissionData(const Missions& list);

    Routine Rebuild();
    Routine AddScaleKeyCustomSongMissions(Missions* tally);
    Routine AddScaleKeyPublishedSongMissions(Missions* tally);
    void AddGeneratedLevels(Missions& tally, const SequencerSong* song, int levelsCompleted, ESongDifficulty difficulty);
    void PopulateScaleKeyPracticeMissions(Missions& tally);

    Missions m_Increases;
    RoutineHandle m_Rebuilding;
};
