#pragma once

#include "engine/data/reflection.h"

// One value, or two between which each use draws its own. In data the value, or [min, max].
template <class T>
struct RandomRange {
    T min{}, max{};

    RandomRange() = default;
    RandomRange(T constant) : min(constant), max(constant) {}
    RandomRange(T min, T max) : min(min), max(max) {}

    T At(float share) const { return LerpUnclamped(min, max, share); }
    RandomRange operator*(float by) const { return {min * by, max * by}; }
    bool operator==(const RandomRange&) const = default;

    void ReadFrom(Json json, Reading& reading) {
        const bool isPair = json.IsList() && json.Size() == 2;
        Codec<T>::Read(min, isPair ? json[0] : json, reading);
        max = min;
        if (isPair) Codec<T>::Read(max, json[1], reading);
    }
};
