#include "engine/sound/mixing/limiter.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/audio_format.h"

namespace {

constexpr float Knee = 0.8f;                            // from here on a peak is bent towards 1
constexpr float Release = 1 - 1 / (0.25f * AudioRate);  // slow beside the lowest note, or the gain would follow its waves

}  // namespace

void SoftLimiter::Apply(std::span<float> stereo) {
    for (size_t i = 0; i < stereo.size(); i += 2) {
        const float peak = std::max(std::abs(stereo[i]), std::abs(stereo[i + 1]));
        if (peak <= Knee && m_Peak <= Knee) continue;
        m_Peak = std::max({peak, m_Peak * Release, Knee});
        const float over = m_Peak - Knee, room = 1 - Knee;
        const float gain = (Knee + room * over / (room + over)) / m_Peak;
        stereo[i] *= gain;
        stereo[i + 1] *= gain;
    }
}
