#pragma once

#include "engine/objects/component.h"

class Batch;

// A rectangle that moves, turns and scales with its object. Renderers and groups that name it as their `mask` show only
// inside it; while it is off they show whole. With its pivot on the left, its x scale is the fill of a bar.
class SpriteMask : public Component {
public:
    Vector2 size{1, 1};
    Vector2 pivot{0.5f, 0.5f};
    float upperRadius = 0, lowerRadius = 0;  // of its corners; both at half the size cut out a disc

    void PushClip(Batch& batch) const;
};
