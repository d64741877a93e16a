#pragma once

#include <gmock/gmock.h>

#include "engine/drawing/picture.h"

inline void PrintTo(const Color& color, std::ostream* out) {
    *out << "(" << color.r << ", " << color.g << ", " << color.b << ", " << color.a << ")";
}

// In the channel that differs most.
inline float Difference(Color a, Color b) {
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)});
}

// Of the pixel that differs most; 1 where the sizes differ.
inline float Difference(const Picture& a, const Picture& b) {
    if (a.Width() != b.Width() || a.Height() != b.Height()) return 1;
    float most = 0;
    for (int y = 0; y < a.Height(); ++y) {
        for (int x = 0; x < a.Width(); ++x) most = std::max(most, Difference(a.At(x, y), b.At(x, y)));
    }
    return most;
}

// EXPECT_THAT(player.Look().At(960, 540), LooksLike(Color::White()));
MATCHER_P(LooksLike, color, "") { return Difference(arg, color) <= 0.03f; }
