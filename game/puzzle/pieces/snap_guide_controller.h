#pragma once

#include "engine/objects/component.h"

class SnapController;

// Lets a slot or a block pulse, to say "this one".
class SnapGuideController : public Component {
public:
    float duration = 0.025f;  // the share of its strength that a pulse loses each frame
    float maxPulseScale = 2;
    float rate = 32;  // radians a second
    Asset<Template> arrow;

    void Play();
    bool IsActive() const { return m_Magnitude > 0; }
    Routine Pulse(Ref<SnapController> slot);  // a calm one, while that is to be solved; start it on the slot
    void ShowArrow();

protected:
    void OnCreate() override { m_DefaultScale = Owner().LocalScale(); }
    void OnFrame() override;
    void OnReset() override { m_Magnitude = 0; }

private:
    Vector3 m_DefaultScale{1, 1, 1};
    float m_Magnitude = 0;
};
