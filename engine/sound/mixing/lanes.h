#pragma once

#include <cstdint>

// The mixer's inner loops, four values at once through the compiler's vector types, which serve any processor.
namespace Lanes {

// How many values beyond those asked for a loop may read and write; buffers are that much longer.
constexpr int Slack = 4;

void ToFloats(const int16_t* from, float* to, int count);

// to[i] is the curve through `from` at 1 + fraction + i × step; `from` needs one value before that place and two after.
void Resample(const float* from, double fraction, double step, float* to, int count);

// sum[i] += from[i] × (gain + i × slope)
void AddScaled(const float* from, float gain, float slope, float* sum, int count);

}  // namespace Lanes
