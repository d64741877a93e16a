/*
 * Keeps the piano's left edge as a number of white keys, with fractions, and tells listeners of
 * each move. Timed steps and direct jumps both end in MoveTo, which holds them within the
 * boundaries.
 */
#include "game/keyboards/piano_keyboard_horizontal_scroller.h"

COMPONENT(PianoKeyboardHorizontalScroller, TimedBehaviour, scrollingCurve, scrollStep, scrollDuration, OnScrollLeft,
          OnScrollRight)

void PianoKeyboardHorizontalScroller::SetBoundaries(int whiteKeyIndexMin, int whiteKeyIndexMax) {
    // The maximum is settled first and the minimum held to it, so Clamp gets an ordered range: 0
    // and -3 become 0 and 0.
    m_WhiteKeyIndexMax = static_cast<float>(std::max(whiteKeyIndexMax, 0));
    m_WhiteKeyIndexMin = std::min(static_cast<float>(whiteKeyIndexMin), m_WhiteKeyIndexMax);
}

void PianoKeyboardHorizontalScroller::FocusOnWhiteKey(float whiteKeyIndex) {
    Deactivate();
    MoveTo(whiteKeyIndex);
}

// A press during a step adds another to it.
void PianoKeyboardHorizontalScroller::ScrollBy(int whiteKeys) {
    // At rest on 3.4, a step of 2 aims at 5; a second press on the way aims at 7.
    const float from = IsActive() ? m_StepWhiteKeyIndex : std::round(m_CurrentWhiteKeyIndex);
    m_StepWhiteKeyIndex = Clamp(from + static_cast<float>(whiteKeys), m_WhiteKeyIndexMin, m_WhiteKeyIndexMax);
    m_StartIndex = m_CurrentWhiteKeyIndex;
    Run(scrollDuration);
}

void PianoKeyboardHorizontalScroller::MoveTo(float whiteKeyIndex) {
    m_CurrentWhiteKeyIndex = Clamp(whiteKeyIndex, m_WhiteKeyIndexMin, m_WhiteKeyIndexMax);
    onScrolled.Raise();
}
