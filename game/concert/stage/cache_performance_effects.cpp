/*
 * Shows rising notes in a concert from a growing pool of particle systems. A static echo row hands
 * over ShowNote, which leads through ShowEffect to ShowKeyEffect with a random band color; other
 * callers may use ShowKeyEffect directly. An effect counts as free once its object is inactive.
 */
#include "game/concert/stage/cache_performance_effects.h"

#include "engine/drawing/particles/particle_system.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/instruments/note_echoes.h"

COMPONENT(CachePerformanceEffects, Component, notePlayEffect, bandColors)

namespace {
void ShowNote(Object* target) {
    // Outside a concert the instance isn't even asked for, and the note shows nothing.
    const auto effects = SceneLauncher::IsConcert() ? CachePerformanceEffects::Instance() : nullptr;
    if (target && effects) effects->ShowEffect(EffectType::PerformanceNote, target->Position());
}

const NoteEchoRow echo({.show = ShowNote});
}  // namespace

void CachePerformanceEffects::ShowEffect(EffectType type, Vector3 position) {
    if (type == EffectType::PerformanceNote) ShowKeyEffect(position, Random::OneOf(bandColors));
}

void CachePerformanceEffects::ShowKeyEffect(Vector3 position, Color color, float size) {
    auto effect = std::ranges::find_if(m_Effects, [](const auto& each) { return !each->Owner().IsActive(); });
    // The iterator must be taken from emplace, since growing the vector can invalidate the old
    // one.
    if (effect == m_Effects.end())
        effect = m_Effects.emplace(effect, Instantiate(*notePlayEffect, {&Owner()}).Get<ParticleSystem>());
    (*effect)->palette.assign(1, color);
    (*effect)->Owner().SetPosition(position);
    (*effect)->Owner().SetLocalScale({size, size, 1});
    (*effect)->Owner().SetActive(true);
}
