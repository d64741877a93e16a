/*
 * Takes a reward through three states: it swells, then shrinks while it flies and spins to its
 * target, then hides and bursts with a sound. Activate starts it, and OnFrame moves on once the
 * scaling or the flight has ended. ShowFinishedEffect can also be called from outside to cut this
 * short.
 */
#include "game/puzzle/screen/content_get.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/physics/physics.h"
#include "game/core/sound/sound_manager.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/phrase_picture.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/ui/behaviours/constant_motion.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(ContentGet, Component, scaleLogic, moveTransform, moveRotation, look, cornerEffect)
COMPONENT(ContentGetNoteBlock, ContentGet)
COMPONENT(ContentGetPuzzlePiece, ContentGet)

void ContentGet::Activate() {
    // Finished is final: nothing here leads back out of it, so a reward can't be played twice.
    if (IsFinished()) return;
    m_State = EState::ScaleUp;
    scaleLogic->ScaleUp();
    SetOn(true);
}

void ContentGet::OnFrame() {
    if (m_State == EState::ScaleUp) {
        if (!scaleLogic->IsScaling()) FlyToCorner();
    } else if (!moveTransform->IsActive()) {
        ShowFinishedEffect();
    }
}

void ContentGet::FlyToCorner() {
    m_State = EState::FlyToCorner;
    // From here only moveTransform may move the piece, so floating, physics and touches are
    // switched off where it has them.
    if (const auto floating = Get<FloatingBirdBehaviour>()) floating->SetOn(false);
    if (const auto body = Get<RigidBody>()) body->SetOn(false);
    if (const auto collider = Get<Collider>()) collider->SetOn(false);
    // Lasts as long as the flight, so the piece is at its smallest when it arrives.
    scaleLogic->ScaleDown(moveTransform->duration, false);
    moveTransform->endPoint = PuzzleScreenController::Instance()->phraseBlockGetTargetLocation;
    moveTransform->MoveToEndPoint();
    moveRotation->Activate();
}

void ContentGet::ShowFinishedEffect() {
    // Sets the new state and tests the old one together, so the burst comes once even if both
    // OnFrame and an outside call get here.
    if (std::exchange(m_State, EState::Finished) == EState::Finished) return;
    SetOn(false);
    moveTransform->Deactivate();
    moveRotation->Deactivate();
    // Off already after a normal flight, but a reward that is ended early may never have reached
    // FlyToCorner.
    if (const auto collider = Get<Collider>()) collider->SetOn(false);
    look->SetActive(false);
    scaleLogic->ResetScaling();  // or the burst would be as tiny as the piece has become
    for (const Ref<ParticleSystem>& effect : cornerEffect) effect->Play();
    SoundManager::Instance()->PlaySoundConfettiPop();
}

void ContentGetPuzzlePiece::OnStart() {
    // The picture is set before Activate, so the piece doesn't swell without it.
    look->Get<PhrasePicture>()->Show(PuzzleScreenController::Instance()->GetValidPhraseBlockSprite());
    Activate();
}
