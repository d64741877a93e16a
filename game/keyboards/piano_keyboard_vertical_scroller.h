#pragma once

#include "game/keyboards/keyboard_host.h"
#include "game/ui/behaviours/timed_behaviour.h"

class LinearTransformCanvas;
class RectTransform;

// Slides the panel that holds a scene's piano and pads in and out at the lower edge. A closed panel is inactive.
class PianoKeyboardVerticalScroller : public TimedBehaviour {
public:
    Ref<RectTransform> panel;  // with its pivot at the bottom
    Curve scrollingCurveUp, scrollingCurveDown;
    float scrollDurationUp = 0.5f, scrollDurationDown = 0.6f;
    float overhang = 0;                                     // of what the panel draws above its rectangle
    std::vector<Ref<LinearTransformCanvas>> canvasContent;  // at its end point while the panel is open
    Event<> onShow, onHide;                                 // as a slide begins

    void OnButtonShow();
    void OnButtonHide();
    void OnShow(bool immediate);
    void OnHide(KeyboardSlide slide);  // it fills in curve and duration
    void EnableGameContent(bool enable, bool immediate);

    bool IsVisible() const { return m_IsVisible; }
    bool IsClosing() const { return !m_IsVisible && IsActive(); }
    KeyboardHost& Host() const;  // on the same object

protected:
    void Apply() override;
    void OnFinished() override;

private:
    KeyboardSlide Slide(KeyboardSlide slide);
    float TargetOffset() const;

    float m_StartOffset = 0;
    bool m_IsVisible = false;
};
