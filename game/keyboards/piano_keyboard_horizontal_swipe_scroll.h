#pragma once

#include "engine/objects/component.h"

class Image;
class PianoKeyboardHorizontalScroller;
class PianoKeyboardManager;
class RectTransform;

// The whole piano in small, with a frame around what shows below. A finger on the frame pulls that; one beside it pulls the
// large keys, which follow it exactly. Either way they glide on a little.
class PianoKeyboardHorizontalSwipeScroll : public Component {
public:
    Ref<PianoKeyboardHorizontalScroller> scroller;
    Ref<RectTransform> keys, frame;  // the second stretches inside the first's parent
    Asset<Template> smallKey;        // an Image that stretches
    Color colorWhiteKey, colorBlackKey, colorInView;
    float swipeForce = 0.2f;  // the share of the finger's speed with which the glide begins
    float inertia = 0.04f;    // the share that it loses in a frame

protected:
    void OnCreate() override;
    void OnEnable() override { Refresh(); }
    void OnDisable() override { m_Finger.reset(); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    const PianoKeyboardManager& Piano() const;
    float FingerX(const PointerEvent& event) const;
    Routine Glide(float speed);
    void Refresh();

    std::vector<Ref<Image>> m_SmallKeys;  // in the order of the piano's
    std::optional<int> m_Finger;
    float m_WhiteKeysPerPixel = 0;  // of the finger's way
    float m_WhiteKeyAtMiddle = 0;   // the first in view, were the finger at the strip's middle
    float m_Delta = 0;              // white keys, of its last move
    float m_LastMoveTime = 0;
};
