/*
 * Finds whole steps on the timeline and changes its tempo from a moment shortly ahead.
 */
#include "game/music/song/step_timeline.h"

#include <cmath>

#include "engine/sound/audio.h"

namespace {
constexpr double Rounding = 1e-6;  // steps
}

int StepTimeline::FirstStepFrom(double time) const { return static_cast<int>(std::ceil(StepAt(time) - Rounding)); }

void StepTimeline::ChangeTempo(double stepDuration) {
    if (stepDuration == m_StepDuration) return;
    const double time = Audio::Time() + Settled;
    // Anchoring anew keeps the old duration for the steps before this moment.
    if (time != m_Time) *this = StepTimeline(StepAt(time), time, m_StepDuration);
    m_StepDuration = stepDuration;
}
