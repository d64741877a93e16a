/*
 * Draws from one 64-bit Mersenne Twister. Float and InUnitSphere go through Int, so every draw
 * moves the same sequence, and one more or less changes all that follow.
 */
#include "engine/time/random.h"

#include <random>

namespace {
PerRun<std::mt19937_64> generator;
}

void Random::Seed(uint64_t seed) { generator->seed(seed); }

int Random::Int(int from, int below) {
    if (below <= from) return from;
    // The width is taken in 64 bits because it may not fit an int: from -2,000,000,000 to
    // 2,000,000,000 there are 4,000,000,000 values.
    return static_cast<int>(from + static_cast<int64_t>((*generator)() % static_cast<uint64_t>(int64_t{below} - from)));
}

float Random::Float(float from, float to) {
    constexpr int Steps = 1 << 24;
    return std::lerp(from, to, static_cast<float>(Int(0, Steps + 1)) / Steps);
}

Vector3 Random::InUnitSphere() {
    while (true) {
        const Vector3 point{Float(-1, 1), Float(-1, 1), Float(-1, 1)};
        if (point.Dot(point) <= 1) return point;
    }
}
