#include "game/puzzle/engine/level/level_save.h"

#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"

namespace {
SaveManager& Save() { return *SaveManager::Instance(); }
bool IsMySong() { return SongDataManager::IsCurrentlyMySongPack(); }
const std::string& SongId() { return GameController::Instance()->currentMySondID; }
int PackId() { return GameController::Instance()->currentSongPackID; }
int Level() { return GameController::Instance()->currentLevelNumber; }
}  // namespace

LevelState LevelSave::PuzzleState(int puzzleIndex) {
    if (IsMySong()) return Save().GetMyNewSongPuzzleState(SongId(), Level(), puzzleIndex);
    return Save().GetPuzzleState(PackId(), Level(), puzzleIndex);
}

bool LevelSave::IsSolved(int puzzleIndex) { return ::IsSolved(PuzzleState(puzzleIndex)); }

void LevelSave::SetPuzzleState(int puzzleIndex, LevelState state) {
    if (IsMySong()) return Save().SaveMyNewSongPuzzleState(SongId(), Level(), puzzleIndex, state);
    Save().SetPuzzleState(PackId(), Level(), puzzleIndex, state);
}

int LevelSave::Stars() { return IsMySong() ? Save().GetMyNewSongLevelStars(SongId(), Level()) : Save().GetLevelStars(Level()); }

void LevelSave::SetStars(int stars) {
    if (IsMySong()) return Save().SaveMyNewSongLevelStars(SongId(), Level(), stars);
    Save().SaveLevelStars(Level(), stars);
}

float LevelSave::BestTime() {
    return IsMySong() ? Save().GetMyNewSongLevelTime(SongId(), Level()) : Save().GetLevelTime(Level());
}

void LevelSave::SetBestTime(float seconds) {
    if (IsMySong()) return Save().SaveMyNewSongLevelTime(SongId(), Level(), seconds);
    Save().SaveLevelTime(Level(), seconds);
}
