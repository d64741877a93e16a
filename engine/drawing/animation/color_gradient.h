#pragma once

#include <vector>

#include "engine/data/reflection.h"

// Colours over time, blended straight between their keys and held outside them. Without keys it is white.
// In data: "#ffffff", colours spread evenly over 0 to 1 (["#ffffff", "#ffffff00"]), or [[time, colour], ...].
class ColorGradient {
public:
    struct Key {
        float time = 0;
        Color color;

        bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys;  // rising in time

    ColorGradient() = default;
    ColorGradient(Color from, Color to) : keys{{0, from}, {1, to}} {}

    Color Evaluate(float time) const;
    bool IsEmpty() const { return keys.empty(); }

    bool operator==(const ColorGradient&) const = default;
    void ReadFrom(Json json, Reading& reading);
};
