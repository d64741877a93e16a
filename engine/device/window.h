#pragma once

#include <string>

#include "engine/data/math.h"

struct SDL_Window;

// The window of a run that isn't headless. It hands what happens in it to Screen, InputFeed and Application.
// Screens are laid out once, so the picture keeps the shape that it was opened with, and stands in the window's middle.
namespace Window {
bool HasDisplay();
void Open(const std::string& title);  // as large as Screen, or smaller where the display is
void Close();
void PollEvents();

SDL_Window* Handle();  // none when headless
Vector2 Margin();      // whole pixels left of and above the picture
}  // namespace Window
