#pragma once

#include <algorithm>

// Between the tries of something that never gives up: 1, 2, 4 … 30 seconds, by the failures before this one.
inline float RetryPauseSeconds(int earlierFailures) {
    return static_cast<float>(std::min(1 << std::min(earlierFailures, 5), 30));
}
