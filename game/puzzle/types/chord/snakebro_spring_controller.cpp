/*
 * Moves the neck's height towards its target like a damped spring and puts the head back on top of
 * it. Touching and letting go each arm one sound, which the frame update then plays or drops.
 */
#include "game/puzzle/types/chord/snakebro_spring_controller.h"

#include "engine/sound/audio_source.h"

COMPONENT(SnakebroSpringController, Component, springHandle, neckTop, currentTargetScaleY, restingScaleY, minScaleY,
          minScaleReboundDamping, springRate, damping, upClip, downClip)

namespace {

constexpr float AudibleStretch = 0.1f, LoudestDownClip = 0.07f;

}  // namespace

void SnakebroSpringController::OnFrame() {
    if (Time::IsPaused()) return;
    Vector3 scale = Owner().LocalScale();
    if (scale.y >= minScaleY) {
        // At 0.5 below the target, a 0.02 s frame and a rate of 3 add 0.03: from rest, 1.8 becomes
        // 1.83, and a damping of 0.85 keeps 0.0255 for the next frame.
        m_SpringEnergy += (currentTargetScaleY - scale.y) * Time::Delta() * springRate;
    } else if (m_SpringEnergy < 0) {
        m_SpringEnergy *= -minScaleReboundDamping;
    }
    if (m_IsSoundEnabled) PlaySounds(currentTargetScaleY - scale.y);

    scale.y = std::max(scale.y + m_SpringEnergy, minScaleY);
    m_SpringEnergy *= damping;
    Owner().SetLocalScale(scale);
    if (springHandle && neckTop) springHandle->SetPositionXY(neckTop->Position().XY());
}

void SnakebroSpringController::PlaySounds(float belowTarget) {
    const float strength = std::abs(m_SpringEnergy);
    // The up sound stays armed until the neck lags far enough behind; the down sound gets a single
    // chance and lapses if the neck is already close to its target.
    if (m_NextSound == ESound::Up && belowTarget > AudibleStretch) {
        m_NextSound = ESound::None;
        if (upClip) Get<AudioSource>()->PlayOneShot(upClip, strength);
    } else if (m_NextSound == ESound::Down) {
        m_NextSound = ESound::None;
        if (-belowTarget > AudibleStretch && downClip)
            Get<AudioSource>()->PlayOneShot(downClip, std::min(strength, LoudestDownClip));
    }
}
