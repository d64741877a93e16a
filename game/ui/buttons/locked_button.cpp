/*
 * Keeps a button locked for a short random time, then unlocks it with effects and a sound. OnStart
 * locks it and CheckUnlock starts the wait, which OnFrame counts down to SetUnlocked. The player's
 * input is off during the wait, and m_IsUnlocking tells OnEnable and OnDisable whether they have
 * to take it or give it back.
 */
#include "game/ui/buttons/locked_button.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/button.h"
#include "engine/interface/event_system.h"
#include "engine/interface/image.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/context/tuner.h"
#include "game/core/input/world_input.h"
#include "game/core/sound/sound_manager.h"

COMPONENT(LockedButton, Component, imageParentObject, imageLock, buttonLogic, effectLockThrow, effectUnlockGlitter,
          isDarkLockedButton, isGlitterPositionFromButton, SetLocked, SetUnlocked, CheckUnlock)

namespace {
constexpr float UnlockVolume = 1.5f;

void EnablePlayerInput(bool enable) {
    if (const auto events = EventSystem::Instance()) events->SetOn(enable);
    if (const auto input = Object::FindFirst<WorldInput>(EFind::AlsoInactive)) input->SetOn(enable);
    if (const auto swipe = Camera::Main() ? Camera::Main()->Get<CameraSwipe>() : nullptr) swipe->SetOn(enable);
}
}  // namespace

void LockedButton::OnEnable() {
    if (m_IsUnlocking) EnablePlayerInput(false);
}

void LockedButton::OnStart() {
    SetLocked();
    // Has to follow SetLocked, which switches this component off and clears m_IsUnlocking, and so
    // would cancel the wait.
    CheckUnlock();
}

void LockedButton::OnFrame() {
    if (!m_IsUnlocking) return;
    // Tested before the subtraction: a wait of 0.05 with frames of 0.02 goes to 0.03, 0.01 and
    // -0.01, and unlocks in the fourth frame.
    if (m_UnlockWaitTimer <= 0) return SetUnlocked(false);
    m_UnlockWaitTimer -= Time::UnscaledDelta();  // or a pause in the wait would lock the very menu that ends it
}

// Hidden or unloaded during its wait, it must not take the player's fingers with it: the event system outlives the scene.
void LockedButton::OnDisable() {
    if (m_IsUnlocking) EnablePlayerInput(true);
}

void LockedButton::SetLocked() {
    ShowLock(true);
    if (effectLockThrow) effectLockThrow->Stop();
}

void LockedButton::SetUnlocked(bool instant) {
    ShowLock(false);
    if (!instant) Celebrate();
    EnablePlayerInput(true);
}

void LockedButton::CheckUnlock() {
    const Tuner& tuner = *Tuner::Instance();
    m_UnlockWaitTimer = Random::Float(tuner.buttonUnlockWaitDurationMin, tuner.buttonUnlockWaitDurationMax);
    m_IsUnlocking = true;
    SetOn(true);
    // While its object is hidden, the input stays with the player, and OnEnable takes it once the
    // button appears.
    if (IsEnabled()) EnablePlayerInput(false);
}

void LockedButton::ShowLock(bool isLocked) {
    // This comes while m_IsUnlocking still holds, so an OnDisable that it sets off still gives the
    // input back.
    SetOn(false);
    m_IsLocked = isLocked;
    m_IsUnlocking = false;
    if (isDarkLockedButton) imageParentObject->color = isLocked ? Tuner::Instance()->buttonLockedColor : Color::White();
    buttonLogic->SetOn(!isLocked);
    imageLock->SetOn(isLocked);
}

void LockedButton::Celebrate() {
    if (effectUnlockGlitter) {
        if (isGlitterPositionFromButton) effectUnlockGlitter->Owner().SetPosition(imageParentObject->Owner().Position());
        effectUnlockGlitter->Play();
    }
    if (effectLockThrow) {
        // The lock's image is off by now, but its object still gives the place where the effect
        // starts.
        effectLockThrow->Owner().SetPosition(imageLock->Owner().Position());
        effectLockThrow->Play();
    }
    SoundManager::Instance()->PlaySoundUnlock(UnlockVolume);
}
