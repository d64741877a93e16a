#pragma once

#include "engine/objects/component.h"

// Whether the player is with the game. In the background (minimised, out of focus, sharing) no frame runs and nothing
// sounds; only the wall clock goes on. So a handler does at once what it must do. The preferences are flushed after it.
namespace Application {
Event<bool>& OnPause();   // true on going to the background, false on coming back; once for each change
Event<>& OnQuit();        // always after a pause
Event<>& OnFrameBegin();  // beside the finished loads and before any hook: for answers that came from outside

bool IsPaused();
bool HasQuit();
void Quit();  // at the end of this frame

// For the window and the test driver, between two frames.
void SetPaused(bool isPaused);
void QuitIfAsked();
}  // namespace Application
