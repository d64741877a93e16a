#pragma once

// Says how many game frames are due, so that there are 60 a second whatever the display's rate. Times are seconds.
class FramePacer {
public:
    static constexpr int MostFramesForAPicture = 4;

    int TakeDueFrames(double now);  // 0: wait for NextFrameTime
    double NextFrameTime() const { return m_NextFrameTime; }

private:
    double m_NextFrameTime = -1e9;
};
