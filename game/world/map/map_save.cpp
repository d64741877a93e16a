/*
 * Reads and writes the progress of the song whose map is open, choosing the source by the kind of
 * song where that matters. It keeps no state: GameController and SongDataManager say at each call
 * which song is meant, so the song must be set there first.
 */
#include "game/world/map/map_save.h"

#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/level/level_save.h"

namespace {
SaveManager& Save() { return *SaveManager::Instance(); }
const GameController& Game() { return *GameController::Instance(); }
bool IsMySong() { return SongDataManager::IsCurrentlyMySongPack(); }
// A new custom pack is no catalogue pack: its level count and instruments are found as for a
// player's song. Its latest level is still saved as a pack's, since that choice asks only
// IsMySong.
bool IsFromCatalogue() { return !IsMySong() && !Game().isNewCustomSongPack; }
}  // namespace

int MapSave::LevelCount() {
    return IsFromCatalogue() ? SongDataManager::Instance()->GetSongPackLevelCount(Game().currentSongPackID)
                             : Game().currentMySongLevelCount;
}

LevelState MapSave::State(int level) { return LevelSave::PuzzleState(0, level); }

bool MapSave::IsShut(int level) { return State(level) == LevelState::locked || State(level) == LevelState::invalid; }

void MapSave::SetState(int level, LevelState state) { LevelSave::SetPuzzleState(0, state, level); }

int MapSave::Stars(int level) { return LevelSave::Stars(level); }

int MapSave::LatestLevel() {
    return IsMySong() ? Save().GetMyNewSongLatestPlayedLevel(Game().currentMySondID) : Save().GetLatestPlayedLevel();
}

void MapSave::SetLatestLevel(int level) {
    if (IsMySong()) return Save().SaveMyNewSongLatestPlayedLevel(Game().currentMySondID, level);
    Save().SaveLatestPlayedLevel(level);
}

std::vector<std::string> MapSave::Instruments(int level, bool isDuplicateInstruments) {
    if (!IsFromCatalogue()) return SongDataManager::GetSongLevelInstruments(level, isDuplicateInstruments);
    return SongDataManager::Instance()->GetOldCustomSongLevelInstruments(Game().currentSongPackID, level, isDuplicateInstruments);
}
