#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

// Which of the piano's white keys stands at the screen's left edge. It moves by steps, or with a finger.
class PianoKeyboardHorizontalScroller : public TimedBehaviour {
public:
    Curve scrollingCurve;
    int scrollStep = 2;  // white keys
    float scrollDuration = 0.35f;
    Event<> onScrolled;

    void SetBoundaries(int whiteKeyIndexMin, int whiteKeyIndexMax);
    void FocusOnWhiteKey(float whiteKeyIndex);  // at once, within the boundaries
    void OnScrollLeft() { ScrollBy(-scrollStep); }
    void OnScrollRight() { ScrollBy(scrollStep); }
    float WhiteKeyIndex() const { return m_CurrentWhiteKeyIndex; }

protected:
    void Apply() override { MoveTo(Blend(m_StartIndex, m_StepWhiteKeyIndex, scrollingCurve)); }

private:
    void ScrollBy(int whiteKeys);
    void MoveTo(float whiteKeyIndex);

    float m_WhiteKeyIndexMin = 0, m_WhiteKeyIndexMax = 0;
    float m_CurrentWhiteKeyIndex = 0, m_StartIndex = 0, m_StepWhiteKeyIndex = 0;
};
