#pragma once

#include <set>

#include "game/backend/data/server_database_action_manager.h"

// A developers' tool, under an administrator's account: writes the addresses with which players signed in into one file.
class ServerEmailListManager : public SingletonComponent<ServerEmailListManager, ServerDatabaseActionManager> {
public:
    std::vector<std::string> filterOutText;                                     // an address that holds one of these is left out
    std::string developerPathEmailList = "Assets/DeveloperData/PlayerEmails/";  // in the data folder
    std::string developerFileName = "tavelo_email_list.txt";
    bool isCreateEmailList = false;  // at the start of the game

    Routine CreateEmailList();  // occupied until the file is written

private:
    Routine Fetch(EDatabasePathType provider);

    std::set<std::string> m_ListEmails;
};
