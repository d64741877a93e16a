#pragma once

#include "engine/objects/component.h"

// Stars that twinkle all over the screen until they are stopped, behind or before a pop-up. Beside a looping ParticleSystem.
class EffectScreenGlitter : public Component {
public:
    int layerBack = 302, layerFront = 319;

    void Play();
    void Stop();
    void SetBackLayer() { SetLayer(layerBack); }
    void SetFrontLayer() { SetLayer(layerFront); }
    void SetLayer(int layer);
};

class EffectScreenStarGlitter : public SingletonComponent<EffectScreenStarGlitter, EffectScreenGlitter> {};  // of rewards
class EffectSongLevelResultsGlitter : public SingletonComponent<EffectSongLevelResultsGlitter, EffectScreenGlitter> {
public:
    static void ShowBackdrop(bool isShown);  // the results' canvas, and the glitter behind their cards
};
