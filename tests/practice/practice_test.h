/*
 * Gives practice tests short access to the practice manager, its pop-up and its recorded runs, and
 * a way into the screen, on top of the puzzle test's player and pupil.
 */
#pragma once

#include "game/core/scenes/scene_launcher.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "tests/driver/puzzle_test.h"

class PracticeTest : public PuzzleTest {
protected:
    static PracticeModeManager& Practice() { return *PracticeModeManager::Instance(); }
    static PracticeModePopUp& Screen() { return *PracticeModePopUp::Instance(); }
    static const auto& Runs() { return Practice().GetPlayerPracticeRunData(); }

    // As one who has been there before.
    void OpenPractice() {
        player.GoToHub();
        Save().DisableFirstTimeHintPracticeScreen();
        player.Tap("Practice Building");
        player.Wait(0.3f);
        ASSERT_TRUE(Screen().IsOpen());
    }
    void WaitForPuzzles() { pupil.Await("the run", Pupil::IsInLevel); }
    // Of the current options, without playing it.
    static void AddRun(int mistakes = 0, bool isCompleted = true) {
        // The mistakes go in first, because AddPracticeRunData is told only whether the run was
        // completed.
        Game().currentMistakes = mistakes;
        Practice().AddPracticeRunData(isCompleted);
    }
};
