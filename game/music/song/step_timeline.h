#pragma once

// Which step of a song falls on which moment of the audio clock. Every time is worked out from one anchor, never summed
// up, so nothing drifts: clocks, tracks and the metronome that hold equal timelines agree to the sample.
class StepTimeline {
public:
    // Seconds from now within which nothing is changed any more, since the device may have mixed it already.
    static constexpr double Settled = 0.05;

    StepTimeline() = default;
    StepTimeline(double step, double time, double stepDuration)
        : m_Step(step), m_Time(time), m_StepDuration(stepDuration), m_EarlierDuration(stepDuration) {}

    double StepDuration() const { return m_StepDuration; }
    double TimeOf(double step) const { return m_Time + (step - m_Step) * (step < m_Step ? m_EarlierDuration : m_StepDuration); }
    double StepAt(double time) const { return m_Step + (time - m_Time) / (time < m_Time ? m_EarlierDuration : m_StepDuration); }
    int FirstStepFrom(double time) const;  // the first whole one at or after it

    void ChangeTempo(double stepDuration);  // for all that isn't settled
    void Delay(double seconds) { m_Time += seconds; }
    void CountBack(int steps) { m_Step -= steps; }  // when a loop begins again

    bool operator==(const StepTimeline&) const = default;

private:
    double m_Step = 0, m_Time = 0;
    double m_StepDuration = 1, m_EarlierDuration = 1;  // seconds, from the anchor on and before it
};
