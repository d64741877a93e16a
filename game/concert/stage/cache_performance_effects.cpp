#include "game/concert/stage/cache_performance_effects.h"

#include "engine/drawing/particles/particle_system.h"

COMPONENT(CachePerformanceEffects, Component, notePlayEffect, bandColors)

void CachePerformanceEffects::ShowEffect(EffectType type, Vector3 position) {
    if (type == EffectType::PerformanceNote) ShowKeyEffect(position, Random::OneOf(bandColors));
}

void CachePerformanceEffects::ShowKeyEffect(Vector3 position, Color color, float size) {
    auto effect = std::ranges::find_if(m_Effects, [](const auto& each) { return !each->Owner().IsActive(); });
    if (effect == m_Effects.end())
        effect = m_Effects.emplace(effect, Instantiate(*notePlayEffect, {&Owner()}).Get<ParticleSystem>());
    (*effect)->palette.assign(1, color);
    (*effect)->Owner().SetPosition(position);
    (*effect)->Owner().SetLocalScale({size, size, 1});
    (*effect)->Owner().SetActive(true);
}
