#pragma once

#include "engine/objects/component.h"
#include "game/types/piece_types.h"

class ParticleSystem;

// The notes that rise in a concert. The pool grows as they are needed, and goes with the scene.
class CachePerformanceEffects : public SingletonComponent<CachePerformanceEffects> {
public:
    Asset<Template> notePlayEffect;  // makes itself inactive
    std::vector<Color> bandColors;

    void ShowEffect(EffectType type, Vector3 position);  // only PerformanceNote
    void ShowKeyEffect(Vector3 position, Color color, float size = 1);

private:
    std::vector<Ref<ParticleSystem>> m_Effects;
};
