#pragma once

#include "game/tutorials/taps/tutorial_button_tap.h"

// A hand that presses, slides and lets go. Template: "tutorials/swipe_hint".
class TutorialTapSwipe : public TutorialButtonTap {
public:
    float fadePauseDuration = 0.4f, loopPauseDuration = 0, swipeDragDuration = 0.5f;

    // From its anchor, which in the template is its parent's middle. The caller puts the hint at `start`.
    void SetSwipeAnchoredPositions(Vector2 start, Vector2 end) { m_Swipe = {start, end}; }
    void ResetPosition();

protected:
    Routine OnFadeInSprite() override { return FadeHand(0, 1); }
    Routine Demonstrate(bool isFastShow) override;

private:
    struct Swipe {
        Vector2 start, end;
    };

    Routine SwipeDrag();

    std::optional<Swipe> m_Swipe;  // without one it only presses
};
