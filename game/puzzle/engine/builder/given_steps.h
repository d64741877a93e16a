#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "engine/time/random.h"

// The steps that stand in place from the start: drawn at random, but first those that repeat another, so that the blocks left
// over differ.
template <class Step, class Projection = std::identity>
std::vector<Step> DrawGivenSteps(std::vector<Step> steps, int count, Projection sound = {}) {
    Random::Shuffle(steps);
    std::vector<Step> given, different;
    for (const Step& step : steps) {
        const bool isRepeated = std::ranges::count(different, std::invoke(sound, step), sound) > 0;
        (isRepeated ? given : different).push_back(step);
    }
    given.insert(given.end(), different.begin(), different.end());
    given.resize(std::clamp<int>(count, 0, std::ssize(given)));
    return given;
}
