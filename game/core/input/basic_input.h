#pragma once

#include "game/core/input/world_input.h"

// Sends the collider under a press "OnColliderTouchDown", and the one under a tap "OnColliderTouchUp", each with the touch
// object (an Object*). A finger that came down on the interface is none of its business, wherever it goes.
class BasicInput : public WorldInput {
public:
    LayerMask buttonDownMask;  // for the press; a tap finds every layer

    void OnButtonDown(Vector2 screenPoint, int touchId) override;
    void OnButtonHold(Vector2 screenPoint, int touchId) override;
    void OnButtonUp(Vector2 screenPoint, int touchId) override;

protected:
    virtual Object* PressedAt(Vector2 point) const { return CastHit(point, buttonDownMask); }
    virtual Object* TappedAt(Vector2 point) const { return CastHit(point); }

private:
    bool HasCameraFollowed();

    float m_SizeAtPress = 0;  // of the camera
};
