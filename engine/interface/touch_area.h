#pragma once

#include "engine/physics/collider.h"

// Keeps touches on its rectangle away from the world: a trigger on the physics layer "UI" that has the rectangle's size and
// place at every zoom. It is switched apart from the button or panel that carries it.
class TouchArea : public BoxCollider {
public:
    TouchArea() { isTrigger = true; }

    Rect Box() const override;

protected:
    void OnCreate() override;
    void OnReset() override;
};
