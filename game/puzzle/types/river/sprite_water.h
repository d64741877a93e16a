#pragma once

#include "engine/objects/component.h"

// A wave that circles about its place. What swims follows one of them up and down.
class SpriteWater : public Component {
public:
    float magnitude = 0.5f;
    float rate = 0;  // degrees a second

    float CurrentOffsetY() const { return m_CurrentOffsetY; }  // how far it is below its place

protected:
    void OnCreate() override { m_TargetPosition = Owner().LocalPosition(); }
    void OnFrame() override;

private:
    Vector3 m_TargetPosition;  // from its parent, which a builder moves
    float m_CurrentOffsetY = 0;
};
