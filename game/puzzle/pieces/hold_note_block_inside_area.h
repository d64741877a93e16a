#pragma once

#include "engine/objects/component.h"

// While it is active its block may always come nearer to a target, but not leave it by more than `areaGridSize`.
class HoldNoteBlockInsideArea : public Component {
public:
    float areaGridSize = 0.25f;  // in columns of the grid

    void Activate(Object* target);
    void Activate(float targetX, float targetY);
    void Deactivate() { SetOn(false); }

protected:
    void OnCreate() override { Deactivate(); }
    void OnStep() override;

private:
    Ref<Object> m_TargetTransform;
    Vector2 m_TargetPos, m_PreviousPos;
    float m_DistanceMax = 0;
};
