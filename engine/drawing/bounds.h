#pragma once

#include "engine/data/math.h"

// The smallest rectangle around both.
inline Rect Including(const Rect& rect, Vector2 point) {
    return {{std::min(rect.min.x, point.x), std::min(rect.min.y, point.y)},
            {std::max(rect.max.x, point.x), std::max(rect.max.y, point.y)}};
}

// Its width or height is negative where they don't overlap.
inline Rect Intersection(const Rect& a, const Rect& b) {
    return {{std::max(a.min.x, b.min.x), std::max(a.min.y, b.min.y)}, {std::min(a.max.x, b.max.x), std::min(a.max.y, b.max.y)}};
}

inline Rect Grown(const Rect& rect, float by) { return {rect.min - Vector2{by, by}, rect.max + Vector2{by, by}}; }

// The upright rectangle around a parallelogram with these two sides.
inline Rect AroundSides(Vector2 center, Vector2 across, Vector2 along) {
    return Rect::Around(center, {std::abs(across.x) + std::abs(along.x), std::abs(across.y) + std::abs(along.y)});
}
