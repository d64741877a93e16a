/*
 * Works out from the save, the current puzzle and the song pack whether the level may be left.
 */
#include "game/puzzle/screen/button_puzzle_exit.h"

#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/level/level_save.h"

COMPONENT(ButtonPuzzleExit, CoveredButton)

void ButtonPuzzleExit::UpdateVisuals() {
    const bool isNewcomer = SaveManager::Instance()->TutorialState_FTUE() == EFirstTimeUserExperience::FirstSong;
    const bool isSolved = LevelSave::IsSolved(GameController::Instance()->currentPuzzleNumber);
    // A newcomer on the first song can leave only a solved puzzle, others can leave at any time.
    // In a tutorial song pack the button stays covered even then.
    EnableButton(!SongDataManager::IsCurrentlyTutorialSongPack() && (isSolved || !isNewcomer));
}
