#pragma once

#include <span>

// Keeps a full band below full scale, and leaves all that is quieter untouched. Looks not ahead, so it delays nothing.
class SoftLimiter {
public:
    void Apply(std::span<float> stereo);

private:
    float m_Peak = 0;  // the loudest of late, sinking
};
