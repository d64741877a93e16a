#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_helpers.h"

// The way out of the puzzle's scene while it has no puzzles. For a newcomer, leaving it ends the tutorial.
class PuzzleExit : public Component {
public:
    void Leave() {
        if (!SaveManager::Instance()->IsTutorialFirstTime()) return Get<SceneExit>()->ReturnToMap();
        GameController::Instance()->SkipTutorialPuzzles();
        SaveManager::Instance()->SetTutorialFirstTime(false);  // also for one who had to play it again
        Get<SceneExit>()->Hub();
    }
};

COMPONENT(PuzzleExit, Component, Leave)
