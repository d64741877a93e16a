/*
 * RunTo starts a timed run, and Apply maps its share of time through the curve to a number between
 * m_From and m_To. SetValue ends a run and shows its number directly.
 */
#include "game/ui/widgets/running_number.h"

#include "engine/interface/text.h"

COMPONENT(RunningNumber, TimedBehaviour, duration, curve, SetValue, RunTo)

void RunningNumber::SetValue(int value) {
    Deactivate();
    m_To = value;
    Show(value);
}

void RunningNumber::RunTo(int value) {
    // Asking again for the same goal doesn't restart the run towards it.
    if (value == m_To) return;
    m_From = m_Shown, m_To = value;
    Run(duration);
}

// In doubles, since a float can't hold a large balance to the coin.
void RunningNumber::Apply() {
    // Once the run is over the share counts as 1, so the number lands on m_To even if the curve
    // ends elsewhere.
    const double share = IsActive() ? Clamp01(curve.Evaluate(m_Timer.Share())) : 1;
    Show(static_cast<int>(std::lround(std::lerp(double(m_From), double(m_To), share))));
}

void RunningNumber::Show(int value) {
    m_Shown = std::max(value, 0);
    Get<Text>()->SetText(std::to_string(m_Shown));
}
