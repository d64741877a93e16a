#pragma once

#include "engine/objects/component.h"
#include "game/progression/trophies/trophy_road_milestone_data.h"

// Keeps the trophy road. What it is told a second time adds nothing, but for gems.
class TrophyRoadManager : public SingletonComponent<TrophyRoadManager> {
public:
    int songLikesRequiredAmount = 10;   // from one milestone of likes to the next
    int oldUserPlayerLevelDivider = 4;  // level-ups in a road that has to be made up

    void Init();
    bool IsInitialized() const { return m_IsInitialized; }

    void SetPlayerLevelUp(int playerLevel);
    void SetInstrumentAcquired(std::string_view instrument);
    void SetGemsAcquired(int gems);
    void SetCustomSongOpen(int songId, ESongMode songMode);
    void SetCustomSongCompleted(int songId, ESongMode songMode);  // with the medal that it has now
    void SetPublishedSong(std::string_view songName);
    void SetPlayerMissionScaleKey(const PlayerMissionScaleKeyData& missionData);
    void CheckPublishedSongs();  // and their likes

    const TrophyRoadMilestoneData::List& GetMilestoneData();  // oldest first

private:
    void Record(TrophyRoadMilestoneData milestone);
    void ReadSaveData();
    void UpdateSaveData();

    TrophyRoadMilestoneData::List m_ListMilestoneData;
    TrophyRoadMilestoneData::List m_Early;   // told before Init
    std::optional<std::string> m_SavedText;  // what the list stands for: a sign-in may change the save under it
    bool m_IsInitialized = false;
};
