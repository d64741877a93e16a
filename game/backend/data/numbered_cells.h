#pragma once

#include "game/backend/data/server_database_action_manager.h"

// A long text that the backend keeps cut into cells "0", "1", …; it ends before the first that is missing or empty.
class NumberedCellsManager : public ServerDatabaseActionManager {
public:
    std::string pathSplitData = "splitData";
    int splitDataCellLengthMax = 130, splitDataCellCountMax = 150;  // characters; the highest number

    void ReadDatabase() override;  // until a text has once come

protected:
    virtual std::string CellsPath() const { return pathSplitData; }
    StoreChanges CutIntoCells(std::string_view text) const;

    std::string m_Text;

private:
    Routine Fetch();
};

// What the backend tells all players: settings, hats, daily rewards and messages, as parts of one text.
class ServerCombinedDataManager : public SingletonComponent<ServerCombinedDataManager, NumberedCellsManager> {
public:
    int myServerPathId = 1;  // the set that this build reads
    std::string dataSeparator = "........";
    std::string developerCombinedData;  // the built-in copy

    const std::string& CombinedData() const { return m_Text.empty() ? developerCombinedData : m_Text; }
    Routine OnPushDeveloperCombinedData();  // the built-in copy becomes the backend's: for an administrator

protected:
    std::string CellsPath() const override { return Join(pathSplitData, "/", myServerPathId); }
};

// The calendar of the daily challenges.
class ServerDailyChallengeManager : public SingletonComponent<ServerDailyChallengeManager, NumberedCellsManager> {
public:
    ServerDailyChallengeManager() { splitDataCellCountMax = 200; }

    const std::string& RawData() const { return m_Text; }  // empty: there is no challenge
};
