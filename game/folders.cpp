/*
 * Hands the build's macros to the game as folders and version.
 */
#include "game/folders.h"

std::string SourceFolder() { return SOURCE_FOLDER; }

std::vector<std::string> ContentFolders() { return {SourceFolder() + "/content", SourceFolder() + "/build/made"}; }

std::string GameVersion() { return GAME_VERSION; }
