#include "engine/sound/mixing/lanes.h"

#include <array>
#include <cstring>

namespace Lanes {
namespace {

constexpr int FractionBits = 20;  // of a place inside one buffer
constexpr int PhaseBits = 10;     // of the fraction that choose the weights: the error stays 70 dB down at 5 Hz
constexpr int Phases = 1 << PhaseBits;
constexpr float FullScale = 32768;

using Floats = float __attribute__((vector_size(16)));
using Ints = int32_t __attribute__((vector_size(16)));
using Shorts = int16_t __attribute__((vector_size(16)));

// Catmull-Rom: the curve passes through the stored values, so a sample at its own pitch comes out as it is.
alignas(16) constexpr auto Weights = [] {
    std::array<float, 4 * Phases> weights{};
    for (int phase = 0; phase < Phases; ++phase) {
        const float x = float(phase) / Phases;
        weights[4 * phase + 0] = ((-0.5f * x + 1) * x - 0.5f) * x;
        weights[4 * phase + 1] = (1.5f * x - 2.5f) * x * x + 1;
        weights[4 * phase + 2] = ((-1.5f * x + 2) * x + 0.5f) * x;
        weights[4 * phase + 3] = (0.5f * x - 0.5f) * x * x;
    }
    return weights;
}();

template <class Vector = Floats>
Vector Load(const void* from) {
    Vector values;
    std::memcpy(&values, from, sizeof values);
    return values;
}

void Store(Floats values, float* to) { std::memcpy(to, &values, sizeof values); }

Floats Weighted(const float* from, uint32_t place) {
    const uint32_t phase = (place >> (FractionBits - PhaseBits)) % Phases;
    return Load(from + (place >> FractionBits)) * Load(Weights.data() + 4 * phase);
}

// {the sum of a's four values, of b's, of c's, of d's}
Floats Sums(Floats a, Floats b, Floats c, Floats d) {
    const Floats ab = __builtin_shufflevector(a, b, 0, 4, 1, 5) + __builtin_shufflevector(a, b, 2, 6, 3, 7);
    const Floats cd = __builtin_shufflevector(c, d, 0, 4, 1, 5) + __builtin_shufflevector(c, d, 2, 6, 3, 7);
    return __builtin_shufflevector(ab, cd, 0, 1, 4, 5) + __builtin_shufflevector(ab, cd, 2, 3, 6, 7);
}

// Each value stands twice in its 32 bits; the shift keeps one of them with its sign.
Floats Widened(Shorts pairs) { return __builtin_convertvector(Load<Ints>(&pairs) >> 16, Floats) * (1 / FullScale); }

}  // namespace

void ToFloats(const int16_t* from, float* to, int count) {
    int i = 0;
    for (; i + 8 <= count; i += 8) {
        const Shorts values = Load<Shorts>(from + i);
        Store(Widened(__builtin_shufflevector(values, values, 0, 0, 1, 1, 2, 2, 3, 3)), to + i);
        Store(Widened(__builtin_shufflevector(values, values, 4, 4, 5, 5, 6, 6, 7, 7)), to + i + 4);
    }
    for (; i < count; ++i) to[i] = from[i] / FullScale;
}

void Resample(const float* from, double fraction, double step, float* to, int count) {
    constexpr uint32_t HalfPhase = 1 << (FractionBits - PhaseBits - 1);  // to take the nearest weights
    const auto stride = uint32_t(step * (1 << FractionBits) + 0.5);
    auto place = uint32_t(fraction * (1 << FractionBits)) + HalfPhase;
    for (int i = 0; i < count; i += 4, place += 4 * stride) {
        Store(Sums(Weighted(from, place), Weighted(from, place + stride), Weighted(from, place + 2 * stride),
                   Weighted(from, place + 3 * stride)),
              to + i);
    }
}

void AddScaled(const float* from, float gain, float slope, float* sum, int count) {
    Floats gains = gain + Floats{0, 1, 2, 3} * slope;
    int i = 0;
    for (; i + 4 <= count; i += 4, gains += 4 * slope) Store(Load(sum + i) + Load(from + i) * gains, sum + i);
    for (; i < count; ++i) sum[i] += from[i] * (gain + i * slope);
}

}  // namespace Lanes
