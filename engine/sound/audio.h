#pragma once

#include <cstdint>
#include <functional>

#include "engine/sound/audio_format.h"

class Component;

// The audio clock, and what happens by it.
class Audio {
public:
    // Seconds that the device has played; the same all through a frame, and it runs on in a pause.
    static double Time();
    static bool HasDevice();
    static void SetSuspended(bool isSuspended);  // in the background the device and its clock stand still

    // Lets the null device play on without a frame, as a real one does while the game stalls.
    static void PlayOn(double seconds);

private:
    friend class Engine;
    static void Open(bool isHeadless);
    static void Close();
    static void BeginFrame();
    static void RunDueActions();
    static void Submit();  // what the frame has started is heard from here on
};

// An action that waits for its audio time.
class AudioTimer {
public:
    void Cancel();  // nothing when it has run, or was never set

private:
    friend AudioTimer AtAudioTime(Component& owner, double time, std::function<void()> action);
    int64_t m_Number = 0;
};

// Runs an action in the first frame whose audio clock has reached a time, before that frame's steps and hooks: for what
// the eye must get together with the ear. Not if its owner is destroyed by then. For a time that has passed: next frame.
AudioTimer AtAudioTime(Component& owner, double time, std::function<void()> action);
