/*
 * Pays out the experience of a finished run and, where the game controller asked for it, shows a
 * card with the stars over the puzzle. CreateActions has to run before Activate, because it stores
 * the flag that ShowResult reads. ShowResult goes on as a coroutine after Activate returns, and
 * its end can be seen through IsFinishedWithActions.
 */
#include "game/practice/practice_run_complete_manager.h"

#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/progression/level_complete_player_exp_bar.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/screen/effect_screen_glitter.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/ui/popups/base_pop_up.h"

COMPONENT(PracticeRunCompleteManager, Component)

void PracticeRunCompleteManager::CreateActions() {
    GameController& game = *GameController::Instance();
    // The exchange leaves 0 behind, so a second call can't pay the same experience again.
    LevelCompletePlayerExpBar::Instance()->PayExperience(std::exchange(game.levelCompleteRewardExp, 0));
    m_HasCard = std::exchange(game.showLevelCompletePopUp, false);
}

void PracticeRunCompleteManager::Activate() {
    m_IsFinishedWithActions = false;
    ShowResult();
}

Routine PracticeRunCompleteManager::ShowResult() {
    co_await Frame();
    // The flag is used up here: another Activate without CreateActions shows no card and simply
    // finishes.
    if (std::exchange(m_HasCard, false)) {
        GUIController::Instance()->EnableInputController(false);
        PuzzleScreenController::Instance()->EnableHudInput(true);  // a mission's effect leaves all buttons locked
        EffectSongLevelResultsGlitter::ShowBackdrop(true);

        LevelCompleteCompactPopUp& card = *LevelCompleteCompactPopUp::Instance();
        card.ShowPopUp(GameController::Instance()->levelCompleteStars);
        card.Get<BasePopUp>()->HideFader(true);  // the puzzle is dark already
        while (card.IsShowing()) co_await Frame();

        EffectSongLevelResultsGlitter::ShowBackdrop(false);
        GUIController::Instance()->EnableInputController(false);
        PuzzleScreenController::Instance()->EnableHudInput(false);
    }
    m_IsFinishedWithActions = true;
}
