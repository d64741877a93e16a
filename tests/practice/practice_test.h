#pragma once

#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/flow/server_connector_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "tests/driver/puzzle_test.h"

class PracticeTest : public PuzzleTest {
protected:
    static PracticeModeManager& Practice() { return *PracticeModeManager::Instance(); }
    static PracticeModePopUp& Screen() { return *PracticeModePopUp::Instance(); }
    static SaveManager& Save() { return *SaveManager::Instance(); }
    static GameController& Game() { return *GameController::Instance(); }
    static const auto& Runs() { return Practice().GetPlayerPracticeRunData(); }

    // As one who has been there before.
    void OpenPractice() {
        player.GoToHub();
        Save().DisableFirstTimeHintPracticeScreen();
        player.Tap("Practice Building");
        player.Frames(2);
        ASSERT_TRUE(Screen().IsOpen());
    }
    // A guest's save isn't mirrored. Gives the path of the record.
    std::string SignIn(std::string_view address = "robin@example.org") {
        ServerManager::Instance()->SetUserEmailSignIn(std::string(address), "a long password");
        ServerConnectorManager::Instance()->ForceConnect();
        player.Wait(0.4f);
        pupil.Await("the sign-in", [] { return !ServerConnectorManager::Instance()->IsConnecting(); });
        player.WaitForScreen();
        return "users/" + ServerManager::Instance()->GetUserId().value();
    }
    void WaitForPuzzles() { pupil.Await("the run", Pupil::IsInLevel); }
    // Of the current options, without playing it.
    static void AddRun(int mistakes = 0, bool isCompleted = true) {
        Game().currentMistakes = mistakes;
        Practice().AddPracticeRunData(isCompleted);
    }
};
