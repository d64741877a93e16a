#pragma once

#include "engine/objects/component.h"

class Image;
class PianoKeyboardManager;
class RectTransform;

// The whole piano in small, with a frame around what shows below. A finger pulls the frame, and it glides on a little.
class PianoKeyboardHorizontalSwipeScroll : public Component {
public:
    Ref<PianoKeyboardManager> piano;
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
    float WhiteKeyUnder(const PointerEvent& event) const;
    Routine Glide(float speed);
    void Refresh();

    std::vector<Ref<Image>> m_SmallKeys;  // in the order of the piano's
    std::optional<int> m_Finger;
    float m_Grip = 0, m_Delta = 0;  // white keys: from the frame's left edge to the finger, and of its last move
    float m_LastMoveTime = 0;
};
