#pragma once

#include "game/backend/data/server_database_action_manager.h"

// Tells the developers of a song that could not be turned into puzzles. Offline, the report is dropped.
class ServerErrorReportManager : public SingletonComponent<ServerErrorReportManager, ServerDatabaseActionManager> {
public:
    void SendErrorReportMySongCreatePuzzles(std::string_view mySongId, bool isPublishedSong, const std::string& errorMessage);
};
