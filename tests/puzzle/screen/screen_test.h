#pragma once

#include "engine/drawing/camera.h"
#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "tests/driver/puzzle_test.h"

class PuzzleScreenTest : public PuzzleTest {
protected:
    static GameController& Game() { return *GameController::Instance(); }
    static SaveManager& Save() { return *SaveManager::Instance(); }
    static PuzzleScreenController& PuzzleScreen() { return *PuzzleScreenController::Instance(); }
    static PuzzlePauseMenuController& Menu() { return *PuzzlePauseMenuController::Instance(); }
    static Camera& View() { return *Camera::Main(); }
    static bool IsWorldListening() {
        return PuzzleScreen().GetWorldInput().IsEnabled() && !PuzzleScreen().GetWorldInput().IsPaused();
    }

    void TapAndSettle(std::string_view name) {
        EXPECT_TRUE(player.Tap(name)) << name;
        player.Wait(0.6f);
    }

    void HoldButton(std::string_view name, float seconds) {
        player.Press(player.PixelOf(name));
        player.Wait(seconds);
        player.Lift();
        player.Frames();
    }

    std::string TextOf(std::string_view name) const { return player.Find<Text>(name).GetText(); }
};
