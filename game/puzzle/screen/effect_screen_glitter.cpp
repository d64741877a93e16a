#include "game/puzzle/screen/effect_screen_glitter.h"

#include "engine/drawing/particles/particle_system.h"

COMPONENT(EffectScreenGlitter, Component, layerBack, layerFront)
COMPONENT(EffectScreenStarGlitter, EffectScreenGlitter)
COMPONENT(EffectSongLevelResultsGlitter, EffectScreenGlitter)

void EffectScreenGlitter::Play() { Get<ParticleSystem>()->Play(); }
void EffectScreenGlitter::Stop() { Get<ParticleSystem>()->StopAndClear(); }
void EffectScreenGlitter::SetLayer(int layer) { Get<ParticleSystem>()->order = layer; }
