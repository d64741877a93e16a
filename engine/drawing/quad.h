#pragma once

#include "engine/drawing/renderer.h"

// A rectangle around its object, painted with its material: from the top colour to the bottom colour, times its picture.
class Quad : public Renderer {
public:
    Vector2 size{1, 1};

    Rect Bounds() const override;

protected:
    void Draw(Batch& batch) override;
};
