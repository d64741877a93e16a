/*
 * Moves the panel between its open and closed offsets and tells the host and the listeners about
 * it. OnShow and OnHide first flip m_IsVisible, from which Slide, TargetOffset and Apply then take
 * their direction, so that order matters. The game's content moves the opposite way to the panel.
 */
#include "game/keyboards/piano_keyboard_vertical_scroller.h"

#include "engine/interface/rect_transform.h"
#include "game/ui/behaviours/linear_transform.h"

COMPONENT(KeyboardHost, Component)
COMPONENT(PianoKeyboardVerticalScroller, TimedBehaviour, panel, scrollingCurveUp, scrollingCurveDown, scrollDurationUp,
          scrollDurationDown, overhang, canvasContent)

KeyboardHost& PianoKeyboardVerticalScroller::Host() const { return *Get<KeyboardHost>(); }

void PianoKeyboardVerticalScroller::OnButtonShow() {
    Host().SendOpenEvent();
    OnShow(false);
}

void PianoKeyboardVerticalScroller::OnButtonHide() {
    Host().SendCloseEvent();
    OnHide({});
}

void PianoKeyboardVerticalScroller::OnShow(bool immediate) {
    if (m_IsVisible) return;
    // m_IsVisible is still false here, so this is the closed offset. A panel caught while closing
    // keeps its place and turns round from there.
    if (!IsClosing()) panel->SetAnchoredPosition({0, TargetOffset()});
    m_IsVisible = true;
    panel->Owner().SetActive(true);
    onShow.Raise();
    Host().OnShow(Slide({.immediate = immediate}));
}

void PianoKeyboardVerticalScroller::OnHide(KeyboardSlide slide) {
    // A second call ends here, so neither the event nor the host's notice is repeated.
    if (!std::exchange(m_IsVisible, false)) return;
    onHide.Raise();
    Host().OnHide(Slide(slide));
}

void PianoKeyboardVerticalScroller::EnableGameContent(bool enable, bool immediate) {
    for (const Ref<LinearTransformCanvas>& content : canvasContent) {
        if (enable && immediate) {
            content->Clear();
        } else if (enable) {
            content->MoveToStartPoint();
        } else if (immediate) {
            content->SetToEndPoint();
        } else {
            content->MoveToEndPoint();
        }
    }
}

KeyboardSlide PianoKeyboardVerticalScroller::Slide(KeyboardSlide slide) {
    slide.curve = &scrollingCurveUp;
    slide.duration = m_IsVisible ? scrollDurationUp : scrollDurationDown;
    slide.shareOfView = panel->Height() / RectTransform::Of(Owner()).Height();
    EnableGameContent(!m_IsVisible, slide.immediate);
    // Starting from the present offset avoids a jump when a slide is reversed midway.
    m_StartOffset = panel->AnchoredPosition().y;
    Run(slide.duration);
    // Uses up the whole duration at once instead of over the coming frames.
    if (slide.immediate) Advance(slide.duration);
    return slide;
}

// A panel 300 high with an overhang of 20 rests at -320, so that what it draws above its rectangle
// is hidden too.
float PianoKeyboardVerticalScroller::TargetOffset() const { return m_IsVisible ? 0 : -panel->Height() - overhang; }

void PianoKeyboardVerticalScroller::Apply() {
    panel->SetAnchoredPosition({0, Blend(m_StartOffset, TargetOffset(), m_IsVisible ? scrollingCurveUp : scrollingCurveDown)});
}

void PianoKeyboardVerticalScroller::OnFinished() {
    // Only a closing slide switches the panel off, and only at its end, so it can be seen on its
    // way down.
    if (m_IsVisible) return;
    panel->Owner().SetActive(false);
    Host().OnHidden();
}
