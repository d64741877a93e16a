#pragma once

#include "engine/objects/component.h"

// For developers, under an administrator's account: lists the names that are in use in files of the data folder, and
// registers those of such files. All three tools are off as shipped.
class NameRegistryTools : public SingletonComponent<NameRegistryTools> {
public:
    bool isDeveloperWriteListNames = false;  // those of the registry
    bool isDeveloperWriteUserNames = false;  // those of published songs and of the players' records
    bool isDeveloperPushNameFiles = false;
    std::string developerPathPlayerNameList = "DeveloperData/PlayerNames/List/";
    std::string developerPathPlayerNameUsers = "DeveloperData/PlayerNames/Users/";
    int localNameFileMax = 50;
    std::string developerOldPlayerNames;  // {"userName": …} joined by ".."

    void ActivateDeveloperTools();
    bool IsActiveDeveloperTool() const { return m_Tools.IsRunning(); }

private:
    Routine RunTools();
    Routine WriteListNames();
    Routine WriteUserNames();
    Routine PushNames(std::vector<std::string> names);
    void WriteNameFiles(const std::string& folder, const std::vector<std::string>& names) const;
    std::vector<std::string> ReadNameFiles(const std::string& folder) const;

    RoutineHandle m_Tools;
};
