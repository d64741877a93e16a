#pragma once

#include "engine/data/math.h"

// Where the buttons rest, also while they are hidden or have slid away: from the view's lower left corner, in shares of its
// height.
struct PuzzleButtons {
    Rect pause, keyboard, zoom, hearts;  // the first of the row at the top, and of the columns below it
    Rect play;                           // the lower right corner
    float row = 0;                       // the height that a puzzle leaves to them below its ground

    // How far they reach into the view.
    float TopRow() const { return 1 - pause.min.y; }
    float Hearts() const { return 1 - hearts.min.y; }
    float LeftColumn() const { return keyboard.max.x; }
    float RightColumn() const { return play.max.x - zoom.min.x; }
    float LeftColumnFromTop() const { return 1 - keyboard.min.y; }
    float PlayButton() const { return play.Height(); }  // from the right and from below
};

// The buttons and keyboards of the puzzle's screen as the bird, the creatures and the blocks switch them. What isn't there is
// passed over.
namespace PuzzleControls {
void ShowKeyboardButton();  // where there is a keyboard
void HideKeyboardButton(bool immediate);
void EnableTempoButton(bool enable);
void EnableZoomButtons(bool enable);
void ClearZoom();
void EnablePuzzleInput(bool enable);  // fingers in the world
PuzzleButtons Places();
}  // namespace PuzzleControls
