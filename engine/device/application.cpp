/*
 * Keeps whether the game is paused or has quit, and passes each change on to the clock, sound,
 * input, handlers and preferences in a fixed order. Quit only leaves a request, which QuitIfAsked
 * carries out between two frames.
 */
#include "engine/device/application.h"

#include "engine/data/preferences.h"
#include "engine/input/input.h"
#include "engine/input/midi.h"
#include "engine/sound/audio.h"
#include "engine/time/date_time.h"

namespace {
struct State {
    Event<bool> onPause;
    Event<> onQuit, onFrameBegin;
    bool isPaused = false, isAskedToQuit = false, hasQuit = false;
};
PerRun<State> application;
}  // namespace

Event<bool>& Application::OnPause() { return application->onPause; }
Event<>& Application::OnQuit() { return application->onQuit; }
Event<>& Application::OnFrameBegin() { return application->onFrameBegin; }
bool Application::IsPaused() { return application->isPaused; }
bool Application::HasQuit() { return application->hasQuit; }
void Application::Quit() { application->isAskedToQuit = true; }

void Application::SetPaused(bool isPaused) {
    // After quitting nothing can wake the game again.
    if (HasQuit() || std::exchange(application->isPaused, isPaused) == isPaused) return;
    Clock::BeginFrame();  // or the game would come back at the time at which it left
    Audio::SetSuspended(isPaused);
    if (isPaused) {
        InputFeed::CancelAll();
    } else {
        Midi::Reconnect();
    }
    OnPause().Raise(isPaused);
    if (isPaused) Preferences::Flush();  // a phone ends a game in the background without another word
}

void Application::QuitIfAsked() {
    if (!application->isAskedToQuit || HasQuit()) return;
    SetPaused(true);
    // Set after the pause, since SetPaused does nothing once this is true.
    application->hasQuit = true;
    OnQuit().Raise();
    // Flushed again for what the OnQuit handlers changed, and because a game that was paused
    // already skipped the flush in SetPaused.
    Preferences::Flush();
}
