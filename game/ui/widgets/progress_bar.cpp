/*
 * An immediate value and a timed fill both end in Show, which stores the value and resizes the
 * mask. A fill is driven from OnFrame, which moves along a line from m_From to m_To and switches
 * the component off once the fill has ended or been stopped. The overload with a step count turns
 * steps into seconds and hands over to the one with a duration.
 */
#include "game/ui/widgets/progress_bar.h"

#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/util/time_utils.h"

COMPONENT(ProgressBar, Component, spriteProgressMask, progressMaskHeight, progressMaskEndValue, textProgressValue,
          forcedStartValue, SetProgressValue)
COMPONENT(ProgressBarInstance, ProgressBar)

void ProgressBar::OnCreate() {
    // A value set before creation wins over the forced one.
    if (forcedStartValue != -1 && !m_HasValue) SetProgressValue(forcedStartValue);
}

void ProgressBar::OnFrame() {
    if (m_IsFillingUp) {
        m_Timer += TimeScaleIndependentUpdate::DeltaTime();
        // A duration of 0 ends the fill here in its first frame, before the division is reached.
        m_IsFillingUp = m_Timer < m_Duration;
        Show(m_IsFillingUp ? std::lerp(m_From, m_To, m_Timer / m_Duration) : m_To);
    }
    SetOn(m_IsFillingUp);
}

void ProgressBar::SetProgressValue(float value) {
    // A running fill keeps its start and timer, so the bar jumps to the new line: half way from 0
    // to 0.4 it shows 0.2, and with 0.8 as the new end the same moment gives 0.4.
    m_To = value;
    if (!m_IsFillingUp) Show(value);
}

void ProgressBar::FillUpToProgressValue(int includedSteps, float value) {
    const float usual = Tuner::Instance() ? Tuner::Instance()->progressBarFillDuration : 0;
    FillUpToProgressValue(value, m_SecondsPerStep.value_or(usual) * static_cast<float>(includedSteps));
}

void ProgressBar::FillUpToProgressValue(float value, float duration) {
    if (value <= m_Value) return;
    m_From = m_Value;
    m_To = value;
    m_Timer = 0;
    m_Duration = duration;
    m_IsFillingUp = true;
    SetOn(true);
}

void ProgressBar::SetFillUpDuration(float secondsPerStep) { m_SecondsPerStep = m_Duration = secondsPerStep; }

void ProgressBar::Show(float value) {
    m_Value = value;
    m_HasValue = true;
    const float share = std::clamp(value, 0.f, 1.f);
    if (spriteProgressMask) spriteProgressMask->SetSize({progressMaskEndValue * share, progressMaskHeight});
    if (textProgressValue) textProgressValue->SetText(std::to_string(static_cast<int>(share * 100)));
}
