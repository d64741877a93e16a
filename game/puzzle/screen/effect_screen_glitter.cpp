/*
 * Drives the particle system on its own object, and for the results of a song level switches
 * canvas and glitter together.
 */
#include "game/puzzle/screen/effect_screen_glitter.h"

#include "engine/drawing/particles/particle_system.h"
#include "game/ui/common_assets_manager.h"

COMPONENT(EffectScreenGlitter, Component, layerBack, layerFront)
COMPONENT(EffectScreenStarGlitter, EffectScreenGlitter)
COMPONENT(EffectSongLevelResultsGlitter, EffectScreenGlitter)

void EffectScreenGlitter::Play() { Get<ParticleSystem>()->Play(); }
// Also removes the stars that are already out, which would otherwise linger until they fade.
void EffectScreenGlitter::Stop() { Get<ParticleSystem>()->StopAndClear(); }
void EffectScreenGlitter::SetLayer(int layer) { Get<ParticleSystem>()->order = layer; }

void EffectSongLevelResultsGlitter::ShowBackdrop(bool isShown) {
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::SongLevelResults, isShown);
    const auto glitter = Instance();
    // The canvas has been switched by now, so the results appear even without any glitter.
    if (!glitter) return;
    if (!isShown) return glitter->Stop();
    // Set on each showing, as the layer can be changed from outside in between.
    glitter->SetBackLayer();
    glitter->Play();
}
