#pragma once

// The buttons and keyboards of the puzzle's screen as the bird, the creatures and the blocks switch them. What isn't there is
// passed over.
namespace PuzzleControls {
void ShowKeyboardButton();  // where there is a keyboard
void HideKeyboardButton(bool immediate);
void EnableTempoButton(bool enable);
void EnableZoomButtons(bool enable);
void ClearZoom();
void EnablePuzzleInput(bool enable);  // fingers in the world
}  // namespace PuzzleControls
