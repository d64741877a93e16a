#include "engine/device/frame_pacer.h"

namespace {
constexpr double FrameSeconds = Time::ToSeconds(Time::FrameUnits);
constexpr double LongStallSeconds = 0.25;  // a load, or the background: the game goes on from where it stood
// A frame may come this much late before the next one is due too. Without it, a display of 60 Hz whose beat falls just
// between two frames would show none, two, none, two.
constexpr double Leeway = FrameSeconds / 4;
}  // namespace

int FramePacer::TakeDueFrames(double now) {
    if (now < m_NextFrameTime) return 0;
    if (now - m_NextFrameTime > LongStallSeconds) m_NextFrameTime = now;
    const int due = 1 + static_cast<int>(std::max(now - m_NextFrameTime - Leeway, 0.0) / FrameSeconds);
    m_NextFrameTime += due * FrameSeconds;
    return std::min(due, MostFramesForAPicture);
}
