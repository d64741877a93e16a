#pragma once

#include "engine/time/time.h"

// Freezes a level behind a pop-up or a menu.
namespace TimeScaleUtils {
inline void PauseTime() { Time::Pause(); }
inline void ResumeTime() { Time::Resume(); }  // to the scale before the first pause
inline void ResetTime() {
    Time::Resume();
    Time::SetScale(1);
}
inline bool IsPaused() { return Time::IsPaused(); }
}  // namespace TimeScaleUtils

// What pop-ups, faders and bars move by, so that they go on in a paused level.
namespace TimeScaleIndependentUpdate {
inline float DeltaTime() { return Time::UnscaledDelta(); }
}  // namespace TimeScaleIndependentUpdate
