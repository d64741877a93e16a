#pragma once

#include "engine/drawing/renderer.h"

// A line through its points, with smooth sides. Width and colour run from end to end; the object's scale leaves the
// width alone.
class LineRenderer : public Renderer {
public:
    std::vector<Vector3> points;
    bool isInWorldSpace = false;  // else the points count from its object
    float startWidth = 0.1f, endWidth = 0.1f;
    Color startColor, endColor;

    void SetWidth(float width) { startWidth = endWidth = width; }
    void SetColor(Color color) { startColor = endColor = color; }
    Rect Bounds() const override;

protected:
    void Draw(Batch& batch) override;

private:
    Vector2 WorldPoint(size_t index) const;
};
