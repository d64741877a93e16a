#include "game/puzzle/screen/button_puzzle_exit.h"

#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"

COMPONENT(ButtonPuzzleExit, CoveredButton)

void ButtonPuzzleExit::UpdateVisuals() {
    const GameController& game = *GameController::Instance();
    const SaveManager& save = *SaveManager::Instance();
    const LevelState state = save.GetPuzzleState(game.currentSongPackID, game.currentLevelNumber, game.currentPuzzleNumber);
    const bool isNewcomer = save.TutorialState_FTUE() == EFirstTimeUserExperience::FirstSong;
    EnableButton(!SongDataManager::IsCurrentlyTutorialSongPack() && (IsSolved(state) || !isNewcomer));
}
