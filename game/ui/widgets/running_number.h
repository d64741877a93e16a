#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

// Counts the Text on its object up or down to a new number; also in a paused game. What is below 0 reads 0.
class RunningNumber : public TimedBehaviour {
public:
    float duration = 0.5f;
    Curve curve;

    RunningNumber() { isTimeIndependentUpdate = true; }

    void SetValue(int value);  // at once
    void RunTo(int value);     // from what it shows now

    int Value() const { return m_To; }  // where it is going

protected:
    void Apply() override;

private:
    void Show(int value);

    int m_From = 0, m_To = 0, m_Shown = 0;
};
