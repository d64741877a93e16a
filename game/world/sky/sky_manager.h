#pragma once

#include "game/core/context/tuner.h"

class GradientSky;

// Chooses the colours of its scene's sky. Where the Tuner has none for a world, the sky keeps those that it has.
class SkyManager : public SingletonComponent<SkyManager> {
public:
    Ref<GradientSky> gradientSkyTop, gradientSkyBottom;
    Ref<GradientSky> gradientSkySingle;                      // instead of the two
    std::map<EWorldType, std::vector<Color>> hubRingColors;  // one for each ring of a single sky, instead of the Tuner's

    void SetSkyColor(const SkyGradient& skyGradient);
    void FadeToSkyColor(const SkyGradient& skyGradient, float duration);

    void SetHubSkyColor(EWorldType worldType);
    void FadeToWorldColor(EWorldType worldType, float duration);
    Color GetHubIslandMaskColor(float depthPercentage) const;  // 0 in front, 1 behind the planet
    void SetMapSkyColor(EWorldType worldType);
    void SetLevelColor();
};
