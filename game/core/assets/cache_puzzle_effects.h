#pragma once

#include "engine/objects/component.h"
#include "game/types/piece_types.h"

// The particle effects of all screens, made once. One is free while its object is inactive, which its template sees to.
class CachePuzzleEffects : public SingletonComponent<CachePuzzleEffects> {
public:
    struct Kind {
        EffectType type = EffectType::Invalid;
        Asset<Template> effect;
    };

    std::vector<Kind> kinds;
    int maxCountFireworks = 30, maxCountConfetti = 14;

    // Where all are in use, a single effect gets one more copy; a group, which is neither turned nor scaled, is left out.
    void ShowEffect(EffectType type, Vector3 position, Quaternion rotation = {}, Vector3 localScale = {1, 1, 1});
    void Clear();
    void RefreshCameraSize(float cameraSize);  // the fireworks keep their size on the screen
    int ShownCount(EffectType type) const;
    int GetWaterSplashCount() const { return ShownCount(EffectType::WaterSplash); }

protected:
    void OnStart() override;

private:
    std::vector<Ref<Object>>& Pool(EffectType type) { return m_Pools.at(static_cast<size_t>(type)); }
    int StartCount(EffectType type) const;
    Object& CreateCopy(const Kind& kind);

    std::array<std::vector<Ref<Object>>, static_cast<size_t>(EffectType::Invalid) + 1> m_Pools;
};
