/*
 * Works out the id for a pack's progress, and tells by the current pack and song ids whether an
 * own song or practice is on: both have pack -1, and practice has no song id.
 */
#include "game/music/song_catalogue.h"

#include "game/core/context/game_controller.h"

int SongDataManager::GetSongPackIdByDifficulty(int songPackId) const {
    const GameController& game = *GameController::Instance();
    return GetSongPackIdByDifficulty(songPackId, game.mapSongDifficulty, game.mapSongMode);
}

int SongDataManager::GetSongPackIdByDifficulty(int songPackId, ESongDifficulty difficulty, ESongMode mode) const {
    // Each difficulty has two blocks of ids, the second for Extreme: with 10000 packs, pack 7 on
    // Hard and Extreme is 7 + 5 * 10000 = 50007.
    const int block = difficulty == ESongDifficulty::Medium ? 2 : difficulty == ESongDifficulty::Hard ? 4 : 0;
    return songPackId + songPackCountMax * (block + (mode == ESongMode::Extreme ? 1 : 0));
}

bool SongDataManager::IsCurrentlyMySongPack() const {
    return GameController::Instance()->currentSongPackID == -1 && !IsCurrentlyPracticeMode();
}

bool SongDataManager::IsCurrentlyPracticeMode() const {
    const GameController& game = *GameController::Instance();
    return game.currentSongPackID == -1 && game.currentMySondID.empty();
}
