/*
 * Gives tests of the puzzle screen short access to the live controllers and the main camera, plus
 * a timed press on a named button.
 */
#pragma once

#include "engine/drawing/camera.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "tests/driver/puzzle_test.h"

class PuzzleScreenTest : public PuzzleTest {
protected:
    static PuzzleScreenController& PuzzleScreen() { return *PuzzleScreenController::Instance(); }
    static PuzzlePauseMenuController& Menu() { return *PuzzlePauseMenuController::Instance(); }
    static Camera& View() { return *Camera::Main(); }
    static bool IsWorldListening() {
        return PuzzleScreen().GetWorldInput().IsEnabled() && !PuzzleScreen().GetWorldInput().IsPaused();
    }

    /* Waiting between press and lift keeps the finger down; the frames afterwards let the game
       handle the release before the test looks. */
    void HoldButton(std::string_view name, float seconds) {
        player.Press(player.PixelOf(name));
        player.Wait(seconds);
        player.Lift();
        player.Frames();
    }
};
