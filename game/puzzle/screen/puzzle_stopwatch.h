#pragma once

// How long the puzzle on the screen takes, in real seconds. The level's clock runs and rests with it.
class PuzzleStopwatch {
public:
    void Start();
    void Stop();            // the puzzle may be left before it has begun
    float Seconds() const;  // to hundredths

private:
    double m_Start = 0, m_End = 0;
};
