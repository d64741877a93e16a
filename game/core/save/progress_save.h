#pragma once

#include <string>
#include <string_view>

#include "game/types/core_types.h"
#include "game/types/music_types.h"

// The part of the SaveManager that keeps the progress on the maps, for each difficulty and mode apart. Levels count from 1,
// puzzles from 0. Where an operation names no pack, difficulty or mode, the GameController's holds.
class ProgressSave {
public:
    // The state of puzzle 0 is also that of its level.
    LevelState GetPuzzleState(int songPackId, int levelNumber, int puzzleIndex) const;
    LevelState GetPuzzleState(int songPackId, int levelNumber, int puzzleIndex, ESongDifficulty, ESongMode) const;
    void SetPuzzleState(int songPackId, int levelNumber, int puzzleIndex, LevelState state);
    void SetPuzzleState(int songPackId, int levelNumber, int puzzleIndex, LevelState state, ESongDifficulty, ESongMode);

    int GetLevelStars(int levelNumber) const;
    int GetLevelStars(int songPackId, int levelNumber) const;
    int GetLevelStars(int songPackId, int levelNumber, ESongDifficulty, ESongMode) const;
    void SaveLevelStars(int levelNumber, int starCount);

    float GetLevelTime(int levelNumber) const;  // seconds
    float GetLevelTime(int songPackId, int levelNumber, ESongDifficulty, ESongMode) const;
    void SaveLevelTime(int levelNumber, float timeValue);

    int GetLatestPlayedLevel() const;
    void SaveLatestPlayedLevel(int levelNumber);

    bool IsSongPackPerformanceIntro(int songPackId, ESongDifficulty, ESongMode) const;  // still to be shown
    void SaveSongPackPerformanceIntro(int songPackId, ESongDifficulty, ESongMode, bool enabled);

    // ---- The player's own songs, by their ids
    LevelState GetMyNewSongPuzzleState(std::string_view songPackId, int levelNumber, int puzzleIndex) const;
    void SaveMyNewSongPuzzleState(std::string_view songPackId, int levelNumber, int puzzleIndex, LevelState puzzleState);
    int GetMyNewSongLevelStars(std::string_view songPackId, int levelNumber) const;
    void SaveMyNewSongLevelStars(std::string_view songPackId, int levelNumber, int stars);
    float GetMyNewSongLevelTime(std::string_view songPackId, int levelNumber) const;
    void SaveMyNewSongLevelTime(std::string_view songPackId, int levelNumber, float timeValue);
    int GetMyNewSongLatestPlayedLevel(std::string_view songPackId) const;
    void SaveMyNewSongLatestPlayedLevel(std::string_view songPackId, int levelNumber);

    // ---- Whole packs; the last two are developers' tools
    void UnlockTheFirstLevel();
    void UnlockCurrentSongPack();
    void ResetCurrentSongPack();
};
