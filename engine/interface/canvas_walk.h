#pragma once

#include "engine/objects/component.h"

class Batch;
class Canvas;

// The two ways through a canvas: from back to front to draw it, and from front to back to find what a finger touches.
class CanvasWalk {
public:
    struct Hit {
        Object* object = nullptr;
        Canvas* canvas = nullptr;
    };

    static void Paint(Canvas& canvas, Batch& batch);
    static Hit Foremost(Vector2 screenPoint);  // of all canvases

private:
    struct Inherited {
        float alpha = 1;
        std::optional<Rect> clip;          // in the world
        const Object* scrolled = nullptr;  // the content of the nearest scroll view
    };

    static void Paint(const Object& object, Batch& batch, Inherited inherited);
    static void PaintChildren(const Object& object, Batch& batch, const Inherited& inherited);
    static Object* Touched(Object& object, Vector2 worldPoint);
};
