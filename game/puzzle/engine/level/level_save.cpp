/*
 * Finds the right place in the save for a level's puzzle states, stars and best time. Each
 * function asks IsMySong at the moment of the call and goes either to the player's song, by its
 * id, or to the song pack. Song, pack and default level come from the GameController, so these
 * must be set before any call.
 */
#include "game/puzzle/engine/level/level_save.h"

#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"

namespace {
SaveManager& Save() { return *SaveManager::Instance(); }
bool IsMySong() { return SongDataManager::IsCurrentlyMySongPack(); }
const std::string& SongId() { return GameController::Instance()->currentMySondID; }
int PackId() { return GameController::Instance()->currentSongPackID; }
}  // namespace

int LevelSave::Level() { return GameController::Instance()->currentLevelNumber; }

LevelState LevelSave::PuzzleState(int puzzleIndex, int level) {
    if (IsMySong()) return Save().GetMyNewSongPuzzleState(SongId(), level, puzzleIndex);
    return Save().GetPuzzleState(PackId(), level, puzzleIndex);
}

// The leading :: calls the global function that judges a LevelState, not this one, which takes an
// index.
bool LevelSave::IsSolved(int puzzleIndex) { return ::IsSolved(PuzzleState(puzzleIndex)); }

void LevelSave::SetPuzzleState(int puzzleIndex, LevelState state, int level) {
    if (IsMySong()) return Save().SaveMyNewSongPuzzleState(SongId(), level, puzzleIndex, state);
    Save().SetPuzzleState(PackId(), level, puzzleIndex, state);
}

int LevelSave::Stars(int level) {
    return IsMySong() ? Save().GetMyNewSongLevelStars(SongId(), level) : Save().GetLevelStars(level);
}

// Overwrites without comparing, so the caller must make sure that the new stars are more.
void LevelSave::SetStars(int stars) {
    if (IsMySong()) return Save().SaveMyNewSongLevelStars(SongId(), Level(), stars);
    Save().SaveLevelStars(Level(), stars);
}

float LevelSave::BestTime(int level) {
    return IsMySong() ? Save().GetMyNewSongLevelTime(SongId(), level) : Save().GetLevelTime(level);
}

void LevelSave::SetBestTime(float seconds) {
    if (IsMySong()) return Save().SaveMyNewSongLevelTime(SongId(), Level(), seconds);
    Save().SaveLevelTime(Level(), seconds);
}
