#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/data/math.h"

// Where a collider lies in the world.
struct Outline {
    enum class EKind : uint8_t { Nothing, Box, Circle, Line };

    EKind kind = EKind::Nothing;
    std::vector<Vector2> points;  // a box's corners counter-clockwise, a circle's centre, or along a line
    float radius = 0;
    Rect bounds;
    bool fillsBounds = false;  // a box that isn't turned
    uint32_t version = 0;      // rises whenever it is traced anew

    // Completes it once kind, points and radius are set; without extent it becomes nothing.
    void Finish();

    bool Contains(Vector2 point) const;
    bool IsWithin(float distance, Vector2 point) const;
    bool IsWithin(float distance, const Outline& other) const;
    // The share of the way at which a line first crosses the rim, from outside or inside.
    std::optional<float> FirstCrossing(Vector2 from, Vector2 to) const;
};
