#pragma once

#include "engine/interface/graphic.h"

// Covers the whole screen but for a round hole in its own rectangle. Touches on the cover count as touches on its object.
class Dimmer : public Graphic {
public:
    float softness = 24;  // the width of the hole's blurred rim
    bool holeBlocksTouches = false;

    Dimmer() { color = {0, 0, 0, 0.6f}; }

protected:
    void Paint(Batch& batch, float alpha) override;
    bool Catches(Vector2 localPoint) const override;
};
