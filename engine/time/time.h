#pragma once

#include <cstdint>

// The master clock. It moves only when the engine runs a frame, by exactly 1/60 s, and counts in whole units.
class Time {
public:
    static constexpr int64_t UnitsPerSecond = 300'000, FrameUnits = 5'000, StepUnits = 6'000;
    static constexpr float FrameSeconds = 1.f / 60, StepSeconds = 0.02f;

    // Seconds of this frame in game time: 0 in a pause, 0.02 inside a physics step and in a routine that one resumes.
    static float Delta() { return s_Delta; }
    static float UnscaledDelta() { return s_UnscaledDelta; }

    static float Game() { return static_cast<float>(ToSeconds(GameUnits())); }  // since the start, × time scale
    static float Real() { return static_cast<float>(ToSeconds(RealUnits())); }  // since the start
    static float StepTime() { return static_cast<float>(ToSeconds(StepCount() * StepUnits)); }
    static int64_t GameUnits();
    static int64_t RealUnits();
    static int64_t FrameCount();
    static int64_t StepCount();

    static float Scale();
    static void SetScale(float scale);
    static void Pause();  // remembers the scale; a second pause keeps the first
    static void Resume();
    static bool IsPaused() { return Scale() == 0; }

    static int64_t ToUnits(double seconds);
    static constexpr double ToSeconds(int64_t units) { return static_cast<double>(units) / UnitsPerSecond; }

private:
    friend class Engine;
    static void BeginFrame();
    static bool BeginStep();         // false when no further one is due in this frame
    static bool BeginServiceStep();  // the same, for the steps that go on in a pause
    static void EndSteps();

    static inline float s_Delta = FrameSeconds, s_UnscaledDelta = FrameSeconds;
};
