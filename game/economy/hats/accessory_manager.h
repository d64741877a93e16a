#pragma once

#include "engine/objects/component.h"
#include "engine/time/date_time.h"
#include "game/types/economy_types.h"

// A sound row of the hat table.
struct PlayerAccessoryHatData {
    std::string name;
    EPlayerAccessoryHat hatType = EPlayerAccessoryHat::Invalid;
    EPriceType priceType = EPriceType::MaxCount;
    int priceValue = 0;
    int songId = 0;
    std::optional<DateTime> deadline;  // the local midnight at which its song challenge ends

    TimeSpan ChallengeTimeLeft() const;  // 0 when it is over, and where there is none
};

// Which hats there are, what they cost, and which can be won by a song. The table is the backend's, else the shipped one.
class AccessoryManager : public SingletonComponent<AccessoryManager> {
public:
    std::string streamingAssetFolder, streamingAssetData_Hats;

    void LoadData() { m_Loading = Load(); }
    bool IsLoading() const { return m_Loading.IsRunning(); }
    bool ReadTable(std::string_view json);  // false, and no change, where it has no sound row
    const std::vector<PlayerAccessoryHatData>& DataArray_Hats() const { return m_Hats; }
    std::string GetStreamingDataPath_Hats() const;

    const PlayerAccessoryHatData* GetHatData(EPlayerAccessoryHat hatType) const;  // its first row, or none
    bool IsHatsLeftToBuy() const;

    // A challenge is open until its deadline, for a hat that isn't owned. Invalid: there is none.
    bool IsValidHatSongChallenge(EPlayerAccessoryHat hatType) const;
    EPlayerAccessoryHat GetNextValidHatSongChallenge() const;
    EPlayerAccessoryHat GetValidHatSongChallenge(int songId) const;
    const PlayerAccessoryHatData* GetOpenChallenge(EPlayerAccessoryHat hatType) const;  // of whichever of its rows

    static std::vector<EPlayerAccessoryHat> AllHats();
    static void GiveHat(EPlayerAccessoryHat hatType);  // owned, and worn at once

private:
    Routine Load();

    std::vector<PlayerAccessoryHatData> m_Hats;
    RoutineHandle m_Loading;
};
