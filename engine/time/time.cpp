/*
 * Turns frames into game time and into steps of fixed length, counted in whole units so that no
 * rounding error builds up in the step count. BeginFrame moves the clocks on; then BeginStep, or
 * BeginServiceStep in a pause, is called until it answers false. A step changes the deltas, and
 * EndSteps must follow to bring back those of the frame.
 */
#include "engine/time/time.h"

namespace {
constexpr float HighestScale = 100;
constexpr double LongestSeconds = 1e12;

struct Clocks {
    int64_t frames = 0, steps = 0;
    int64_t gameUnits = 0, frameUnits = Time::FrameUnits;
    int64_t serviceUnits = 0;  // real time in a pause that no service step has taken yet
    float scale = 1, scaleBeforePause = 1;
};
PerRun<Clocks> clocks;
}  // namespace

int64_t Time::GameUnits() { return clocks->gameUnits; }
int64_t Time::RealUnits() { return clocks->frames * FrameUnits; }
int64_t Time::FrameCount() { return clocks->frames; }
int64_t Time::StepCount() { return clocks->steps; }

float Time::Scale() { return clocks->scale; }
// Negative scales and NaN become 0, which is a pause.
void Time::SetScale(float scale) { clocks->scale = scale > 0 ? std::min(scale, HighestScale) : 0; }

void Time::Pause() {
    if (!IsPaused()) clocks->scaleBeforePause = std::exchange(clocks->scale, 0);
}

void Time::Resume() {
    if (IsPaused()) clocks->scale = std::exchange(clocks->scaleBeforePause, 1);
}

int64_t Time::ToUnits(double seconds) {
    return std::isnan(seconds) ? 0 : std::llround(Clamp(seconds, -LongestSeconds, LongestSeconds) * UnitsPerSecond);
}

void Time::BeginFrame() {
    ++clocks->frames;
    clocks->frameUnits = std::llround(FrameUnits * clocks->scale);
    clocks->gameUnits += clocks->frameUnits;
    // Whatever the service steps left over is dropped once the pause ends.
    clocks->serviceUnits = IsPaused() ? clocks->serviceUnits + FrameUnits : 0;
    EndSteps();
}

bool Time::BeginStep() {
    // Compares totals, so a remainder carries over to later frames. At scale 1 the first frame
    // brings 5,000 units and no step, the second 10,000 and one; six frames make five steps.
    if (IsPaused() || (clocks->steps + 1) * StepUnits > clocks->gameUnits) return false;
    ++clocks->steps;
    s_Delta = s_UnscaledDelta = StepSeconds;
    return true;
}

bool Time::BeginServiceStep() {
    if (!IsPaused() || clocks->serviceUnits < StepUnits) return false;
    clocks->serviceUnits -= StepUnits;
    s_Delta = 0;
    s_UnscaledDelta = StepSeconds;
    return true;
}

void Time::EndSteps() {
    s_Delta = static_cast<float>(ToSeconds(clocks->frameUnits));
    s_UnscaledDelta = FrameSeconds;
}
