/*
 * While it is on, sets off bursts at random moments and places around the main camera. Activate
 * sets the range of the waits, OnFrame counts them down in unscaled time, and NextPosition changes
 * sides each time and tries to keep away from the last place.
 */
#include "game/puzzle/screen/effect_screen_fireworks.h"

#include "engine/drawing/camera.h"
#include "game/core/assets/cache_puzzle_effects.h"

COMPONENT(EffectScreenFireworks, Component, cameraSizeDefault, minFireworkDistance, positionMax)

namespace {
constexpr int MostCandidates = 60;
}

void EffectScreenFireworks::Activate(float waitDurationMin, float waitDurationMax) {
    if (!CachePuzzleEffects::Instance()) return;
    m_WaitDurationMin = waitDurationMin;
    m_WaitDurationMax = waitDurationMax;
    // With no wait left, the first burst comes in the next frame that has a main camera.
    m_WaitTimer = 0;
    m_PreviousPos = {};
    SetOn(true);
}

void EffectScreenFireworks::OnFrame() {
    m_WaitTimer -= Time::UnscaledDelta();
    const Camera* camera = Camera::Main();
    if (m_WaitTimer > 0 || !camera) return;
    m_WaitTimer = Random::Float(m_WaitDurationMin, m_WaitDurationMax);
    // Offsets are meant for the default size and scaled to the real one: at a camera size of 6
    // instead of 12, an offset of 4 becomes 2.
    const Vector2 position = camera->Owner().Position().XY() + NextPosition() * (camera->Size() / cameraSizeDefault);
    const EffectType kind = Random::Int(0, 2) == 1 ? EffectType::FireworksBig : EffectType::FireworksSmall;
    CachePuzzleEffects::Instance()->RefreshCameraSize(camera->Size());
    CachePuzzleEffects::Instance()->ShowEffect(kind, position);
}

Vector2 EffectScreenFireworks::NextPosition() {
    const Vector2 reach = positionMax.Current();
    Vector2 candidate;
    // The tries are limited, so a distance that can't be reached doesn't hang the frame. The last
    // candidate is then taken although it is too close.
    for (int tries = 0; tries < MostCandidates; ++tries) {
        candidate.x = Random::Float(0, reach.x) * (m_IsLeftSide ? -1 : 1);
        candidate.y = Random::Float(-reach.y, reach.y);
        if (Distance(candidate, m_PreviousPos) >= minFireworkDistance) break;
    }
    m_IsLeftSide = !m_IsLeftSide;
    // Kept before the camera's scale is applied, in the same units as minFireworkDistance.
    return m_PreviousPos = candidate;
}
