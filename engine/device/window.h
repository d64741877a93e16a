#pragma once

#include <string>

#include "engine/data/math.h"

struct SDL_Window;

// The window of a run that isn't headless. It hands what happens in it to Screen, InputFeed and Application.
// Screens are laid out once, so the picture keeps the shape that it was opened with, and stands in the window's middle.
namespace Window {
bool HasDisplay();
// As large as Screen, or smaller where the display is. A dpi of 0 is the display's. It stays to the end of the process.
bool Open(const std::string& title, float dpi);
void PollEvents();
void WaitForEvent();

SDL_Window* Handle();  // none when headless
Vector2 Margin();      // whole pixels left of and above the picture
}  // namespace Window
