/*
 * Darkens the scene around a hint's target and suspends the world's input and particles until it
 * is hidden. m_IsActive says whether the dimmer is wanted, while the picture may still be fading;
 * OnFrame switches it off once the fade is over. Show resets the tap settings and the receiver, so
 * a hint sets its own afterwards. Taps on the dimmer go to that receiver.
 */
#include "game/tutorials/taps/tutorial_circle_fader.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/button.h"
#include "engine/interface/dimmer.h"
#include "game/tutorials/taps/tutorial_button_tap.h"
#include "game/ui/buttons/disabled_sprite.h"

COMPONENT(TutorialCircleFader, Component, inputController, centerImage, sceneParticles, OnEmptyClick)

void TutorialCircleFader::OnStart() {
    // A hint may have called Show before this start, and its dimmer must stay.
    if (!m_IsActive) Hide(true);
}

void TutorialCircleFader::OnFrame() {
    if (!m_IsActive && !IsFading()) EnableImages(false);
}

void TutorialCircleFader::Show(bool immediate) {
    const auto fade = Get<DisabledSprite>();
    fade->ShowEnabled(immediate);
    if (!immediate) fade->SetFadeIn();
    EnableImages(true);
    EnableCenterRaycast(true);
    m_TutorialButtonTap = nullptr;
    // A second Show while active goes no further, so the list of stopped particles isn't built
    // twice.
    if (std::exchange(m_IsActive, true)) return;
    if (inputController) inputController->SetActive(false);
    for (const Ref<ParticleSystem>& particles : sceneParticles) {
        // Only those that play are noted, so Hide doesn't start any that were at rest before.
        if (!particles || !particles->IsPlaying()) continue;
        m_StoppedParticles.push_back(particles);
        particles->StopAndClear();
    }
}

void TutorialCircleFader::Hide(bool immediate) {
    const auto fade = Get<DisabledSprite>();
    if (immediate) {
        fade->ShowEnabled(false);
        EnableImages(false);
    } else {
        fade->SetFadeOut();
    }
    // Hiding a dimmer that isn't active, as OnStart does, must not switch on input that something
    // else has switched off.
    if (!std::exchange(m_IsActive, false)) return;
    if (inputController) inputController->SetActive(true);
    for (const Ref<ParticleSystem>& particles : std::exchange(m_StoppedParticles, {})) {
        if (particles) particles->Play();
    }
}

void TutorialCircleFader::EnableImages(bool enable) {
    centerImage->SetOn(enable);
    EnableTaps(enable);
}

void TutorialCircleFader::EnableTaps(bool enable) {
    centerImage->blocksTouches = enable;
    Get<Button>()->SetOn(enable);
}

void TutorialCircleFader::EnableCenterRaycast(bool enable) { centerImage->holeBlocksTouches = enable; }

void TutorialCircleFader::SetEmptyClickReceiver(TutorialButtonTap* hint) { m_TutorialButtonTap = hint; }

void TutorialCircleFader::OnEmptyClick() {
    // Hide keeps the receiver, so a tap during the fade-out still arrives there; the hint itself
    // ignores it while closing.
    if (m_TutorialButtonTap && m_TutorialButtonTap->IsEnabled()) m_TutorialButtonTap->OnEmptyClick();
}

bool TutorialCircleFader::IsShownFor(const TutorialButtonTap& hint) const {
    return m_IsActive && m_TutorialButtonTap.Get() == &hint;
}

bool TutorialCircleFader::IsFading() const { return Get<DisabledSprite>()->IsActive(); }
