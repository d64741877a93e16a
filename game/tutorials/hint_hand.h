#pragma once

#include "engine/objects/component.h"
#include "game/ui/behaviours/tintable.h"

class Sprite;

// How a hand is held.
struct HandPose {
    static constexpr float PressAngle = 20;

    float angle = 0;
    Vector3 scale{1, 1, 1};
};

// Closes in on an aim: each step goes a share of the way that is left, and the share grows.
struct Glide {
    static constexpr float Near = 0.1f;

    float share = 0.05f, growth = 0.005f;

    static bool HasArrived(const Object& hand, Vector3 aim) { return (hand.Position() - aim).XY().Length() <= Near; }
    void Step(Object& hand, Vector3 aim);
    void Grow() { share += (1 - share) * growth; }
};

// The paper hand of every hint, in the world or on a canvas. Its object's origin is the tip of the finger.
class HintHand : public Component {
public:
    Ref<Object> picture;    // with an Image or a SpriteRenderer
    Ref<Object> touchMark;  // shows under the finger while it presses; may be none
    Asset<Sprite> pointing, pressing;

    void SetShown(bool isShown);
    bool IsShown() const { return m_IsShown; }
    void SetAlpha(float alpha);
    float Alpha() const { return Tintable::Of(*picture).Alpha(); }
    void SetPressed(bool isPressed);
    bool IsPressed() const { return m_IsPressed; }

    void Bend(const HandPose& pose, float share = 1);  // that share of the way to the pose
    void SetSize(float size);                          // multiplies the scale of every pose

private:
    void Refresh();

    HandPose m_Pose;
    float m_Size = 1;
    bool m_IsShown = true, m_IsPressed = false;
};
