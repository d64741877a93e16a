#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

// One row of the level table.
struct PlayerLevelUpData {
    int level = 0;
    int requiredExp = 0;          // from the start of the game
    int diamonds = 0, coins = 0;  // for reaching it
};

// The level table and the rules of experience. Level and experience themselves are the save's.
class PlayerDataManager : public SingletonComponent<PlayerDataManager> {
public:
    std::string streamingAssetFolder, streamingAssetLevelUp;  // where the table lies in the content
    int expPerLevelEasy = 100, expPerLevelMedium = 100, expPerLevelHard = 100;
    float expMultiplierPractice = 0.5f;

    void LoadDefaultData();
    bool IsLoading() const { return m_Loading.IsRunning(); }
    std::string GetStreamingLevelUpPath() const;
    void ReadTable(std::string_view json);  // a row that isn't all whole numbers is left out

    int LevelUpDataCount() const { return std::ssize(m_LevelUpData); }
    const PlayerLevelUpData* GetLevelUpData(int level) const;  // none without a row
    int GetRequiredExp(int level) const;                       // 0 without a row
    int GetRequiredExpToReach(int level) const;                // what the player still lacks
    int GetExpPerLevel(ESongDifficulty difficulty) const;

    bool IncreasePlayerExp(int expAddition);  // true where the level rose, which it does by one at most
    PlayerLevelUpData PayLevelUpReward();     // of the level that is saved, and tells all whom a new level concerns
    void ValidatePlayerLevel();               // raises the saved level to what the experience reaches

private:
    Routine Load();

    std::vector<PlayerLevelUpData> m_LevelUpData;  // by level
    RoutineHandle m_Loading;
};
