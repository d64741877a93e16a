/*
 * Carries out what the bird does with its body, while the BirdieBaseController on the same object
 * decides when. A tap on the waiting bird activates that controller, and a tap during the outro
 * sends the bird away. Ready switches between waiting and jumping, and with it the input, the
 * width of the tap area and the shuffling of notes. Collisions work on two levels, whole layers
 * and single pairs, so blocks must be shut off one by one before chosen ones are let through. The
 * animator's Walking and Flying parameters and the mood flag decide whether a landing may be
 * shown.
 */
#include "game/puzzle/types/bird/birdie_controller.h"

#include "engine/drawing/animation/animator.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/layer_utils.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/ui/behaviours/beat_animation.h"
#include "game/ui/widgets/player_accessories.h"

COMPONENT(BirdieController, Component, myAnimator, riverJumpGravityScale, myColliderWidthIdle, myColliderWidthDefaultJumping,
          myColliderWidthMelodyJumping, myColliderWidthRiverJumping, idleHopForce, idleHopForceMin, idleHopForceMax, walkVelocity,
          maxFallingVelocity, landingVolumeScale, jumpCurvePhraseStepHeightMultiplier, phraseBlockJumpWidthMultiplier,
          phraseBlockJumpOffsetMultiplier, phraseBlockGapJumpMultiplierMin, soloJumpCurveKeyTangentCheckY,
          soloJumpCurveKeyTangentMinY, soloJumpCurveKeyTangentSmallMultiY, soloJumpCurveKeyTangentBigMultiY, SpawnFeathers)

namespace {

constexpr float SecondsBetweenSteps = 0.15f, SadSeconds = 1.3f, SingingSeconds = 6;
constexpr float BodyMiddle = 0.7f;  // above its feet

// Lifts both restrictions together, so that neither the outro's player-only input nor a disabled
// player outlasts its phase.
void OpenInputToAll() {
    const auto input = PuzzleScreenInput::Instance();
    if (!input) return;
    input->SetPlayerInputOnly(false);
    input->SetPlayerInputDisabled(false);
}

bool IsEndScenario() { return PuzzleBaseController::Instance() && PuzzleBaseController::Instance()->IsPuzzleEndScenario(); }

// Works on whole layers, so it holds for each block on them without going through the blocks.
void LetBlocksTouchPlayer(bool touch) {
    const LayerUtils::LayerIds& layers = LayerUtils::Ids();
    Physics::SetLayersTouch(layers.player, layers.note, touch);
    Physics::SetLayersTouch(layers.player, layers.emptyNote, touch);
}

}  // namespace

void BirdieController::OnCreate() {
    m_PuzzleType = GameController::Instance()->currentLevelType;
    m_Body = Get<RigidBody>();
    m_Collider = Get<Collider>();
    m_TapCollider = Get<BoxCollider>();
    m_BodyAnimController = Owner().GetInChildren<BodyAnimationController>();
    // Kept so that EnableRiverGravityScale(false) can return to the body's own value after a river
    // jump.
    if (m_Body) m_DefaultGravityScale = m_Body->gravityScale;
    // Hears releases anywhere on the screen, whereas OnColliderTouchUp is for the bird's own
    // collider.
    if (const auto input = PuzzleScreenInput::Instance()) input->onTouchUp.Add(this, [this](Object*) { OnTouchUp(); });
}

void BirdieController::OnStep() {
    if (!m_Body || m_Body->velocity.y >= -std::abs(maxFallingVelocity)) return;
    // Scales the whole velocity, which keeps its direction. At a limit of 40, (36, -48) has length
    // 60 and becomes (24, -32); a straight fall of 50 becomes 40.
    m_Body->velocity *= maxFallingVelocity / m_Body->velocity.Length();
}

void BirdieController::OnContactBegin(const Contact& contact) {
    const BirdieBaseController* logic = GetBirdieBaseController();
    if (logic && !logic->IsActive()) {
        // The volume grows with the square of the speed: at a scale of 0.01 a speed of 5 gives
        // 0.25, and from 10 upwards it stays at 1. While the logic is active, contacts make no
        // landing sound here.
        OnLanding(std::min(contact.relativeVelocity.Dot(contact.relativeVelocity) * landingVolumeScale, 1.f));
    }
    const bool isGround = contact.OtherObject().PhysicsLayer() == LayerUtils::Ids().collider;
    // The squash is for the ground alone, not for blocks, and would break into the walking or
    // flying clip if those weren't ruled out.
    if (isGround && myAnimator && !myAnimator->GetBool("Walking") && !myAnimator->GetBool("Flying")) ShowLanding();
}

BirdieBaseController* BirdieController::GetBirdieBaseController() const { return Get<BirdieBaseController>(); }
PlayerAccessories* BirdieController::GetPlayerAccessories() const { return Owner().GetInChildren<PlayerAccessories>(); }

// ---- Taps and the input's switches

void BirdieController::OnColliderTouchUp(Object*) {
    // Checked before m_Ready, so during the outro a tap sends the bird away and never starts
    // another try.
    if (m_IsEnableOutroTap) return FlyAwayOnTap();
    if (!m_Ready) return;
    PuzzleAnalytics::Instance()->AddSoloTap();
    NotNone(GetBirdieBaseController())->Activate();
}

void BirdieController::OnTouchUp() {
    // In the end scenario a release elsewhere may belong to the other controls, so there only a
    // tap on the bird itself counts.
    if (m_IsEnableOutroTap && !IsEndScenario()) FlyAwayOnTap();
}

void BirdieController::FlyAwayOnTap() {
    // The flag drops first, so a release that reaches both handlers doesn't trigger a second
    // departure by way of the outro tap.
    EnableOutroTap(false);
    NotNone(GetBirdieBaseController())->PuzzleVictoryFlyAway();
}

void BirdieController::Ready(bool isReady) {
    m_Ready = isReady;
    // The input follows the bird only while game controls are enabled; otherwise Ready leaves it
    // as it is.
    if (m_IsGameControlsEnabled) PuzzleControls::EnablePuzzleInput(isReady);
    SetTapColliderWidth(isReady);
    if (isReady) {
        TurnSoloRight();
        ResetCollisions();
    }
    if (const auto shuffle = PuzzleNoteShuffleManager::Instance()) {
        // Notes shuffle while the bird waits and pause as soon as it is no longer ready, so the
        // answer isn't rearranged during the jumps.
        if (isReady) return shuffle->Continue();
        shuffle->Pause();
    }
}

// With the default values the area is 1.5 wide while waiting and 0.16 in a jump, or 1 for stairs,
// melody and river puzzles. The river is tested last and so overrides the others. Only the width
// changes.
void BirdieController::SetTapColliderWidth(bool isWaiting) {
    if (!m_TapCollider) return;
    float width = myColliderWidthDefaultJumping;
    if (m_PuzzleType == ELevelType::Stairs || m_PuzzleType == ELevelType::Melody) width = myColliderWidthMelodyJumping;
    if (IsRiver(m_PuzzleType)) width = myColliderWidthRiverJumping;
    m_TapCollider->size.x = isWaiting ? myColliderWidthIdle : width;
}

void BirdieController::EnableGameControls(bool enable) {
    PuzzleControls::EnablePuzzleInput(enable);
    m_IsGameControlsEnabled = enable;
}

// Switching off also closes the puzzle input and lifts the player-only limit, so calling it with
// false is more than clearing a flag.
void BirdieController::EnableOutroTap(bool enable) {
    m_IsEnableOutroTap = enable;
    if (!enable) {
        PuzzleControls::EnablePuzzleInput(false);
        return OpenInputToAll();
    }
    SetTapColliderWidth(true);
    // The end scenario has its input set by EnablePuzzleEndControls, and limiting it to the player
    // here would block its other controls.
    if (IsEndScenario()) return;
    PuzzleControls::EnablePuzzleInput(true);
    if (const auto input = PuzzleScreenInput::Instance()) input->SetPlayerInputOnly(true);
}

void BirdieController::EnablePuzzleEndControls() {
    const auto screen = PuzzleScreenController::Instance();
    // While the confirmation bubble is showing, the world input is left alone; the puzzle input
    // opens in either case.
    if (!IsAnyShowing<PuzzleEndConfirmationSpeechBubble>()) screen->EnableWorldInput(true);
    screen->SetPuzzleInputEnabled(true);
    OpenInputToAll();
}

// ---- Collisions with blocks

void BirdieController::ResetCollisions() { LetBlocksTouchPlayer(false); }

// The layers are opened while each known block is ignored singly. The result is still no contact,
// but now EnableNoteCollision can let one block through, which it couldn't with the layers closed.
// It needs a PuzzleBaseController.
void BirdieController::DisableNoteCollisions() {
    LetBlocksTouchPlayer(true);
    const PuzzleBaseController& puzzle = *PuzzleBaseController::Instance();
    for (const Ref<Object>& block : puzzle.NoteObjects()) {
        if (block) EnableCollision(block->Get<Collider>(), false);  // on any layer: a held one is about to be dropped
    }
    for (const Ref<Object>& step : puzzle.SongNoteStepObjects()) {
        if (step) EnableCollision(step->Get<Collider>(), false);
    }
}

// Acts only on blocks lying on a note layer or the empty-note layer; for a block on another layer
// the earlier setting stays.
void BirdieController::EnableNoteCollision(Object& selectedNote, bool enable) {
    const Layer layer = selectedNote.PhysicsLayer();
    if (LayerUtils::IsNoteLayer(layer) || layer == LayerUtils::Ids().emptyNote)
        EnableCollision(selectedNote.Get<Collider>(), enable);
}

void BirdieController::EnableNoteCollisions(const Objects& selectedNotes) {
    // An empty list changes nothing, so blocks enabled earlier stay enabled. To shut off all of
    // them, call DisableNoteCollisions or ResetCollisions.
    if (selectedNotes.empty()) return;
    DisableNoteCollisions();
    for (const Ref<Object>& note : selectedNotes) {
        if (note) EnableNoteCollision(*note, true);
    }
}

void BirdieController::EnableCollision(Collider* otherCollider, bool enable) {
    // Physics stores what is ignored, hence the reversed flag. If either collider is missing,
    // nothing happens.
    if (m_Collider && otherCollider) Physics::SetIgnored(*m_Collider, *otherCollider, !enable);
}

// ---- Looks and posture

void BirdieController::ShowWalkAnimation(bool enable) {
    if (!myAnimator) return;
    myAnimator->SetBool("Walking", enable);
    // Stops the steps even when walking is switched on, or a repeated call would leave two loops
    // sounding together. The text must match the routine's name.
    StopRoutines("PlayWalkingSteps");
    if (enable) PlayWalkingSteps();
}

Routine BirdieController::PlayWalkingSteps() {
    // Has no end of its own; ShowWalkAnimation stops it.
    while (true) {
        OnLanding(SoundManager::Instance()->GetRandomLandingVolume());
        co_await Seconds(SecondsBetweenSteps);
    }
}

void BirdieController::ShowFlyingAnimation(bool enable) {
    // Without a change nothing more is done, so the sideways freeze is touched only at the start
    // and the end of a flight: free in the air, fixed afterwards.
    if (!myAnimator || myAnimator->GetBool("Flying") == enable) return;
    myAnimator->SetBool("Flying", enable);
    FreezeHorizontalMovement(!enable);
}

void BirdieController::SetJumpAnimation(bool toTheLeft) {
    if (m_BodyAnimController) m_BodyAnimController->SetRotationY(toTheLeft ? 180 : 0);
    // After the hops over an answer the parameter is still set, but another clip plays.
    if (myAnimator && myAnimator->GetBool("Flying")) myAnimator->Play("flying");
    ShowFlyingAnimation(true);
}

void BirdieController::ShowLanding() {
    // During a mood the landing clip is held back, so the hops after a right or wrong answer don't
    // cut it off. ShowHop has no such check.
    if (myAnimator && !m_IsInMood) myAnimator->Play("landing");
}

void BirdieController::ShowHop() {
    if (myAnimator) myAnimator->Play("bounce");
}

void BirdieController::TurnSoloRight() {
    if (m_BodyAnimController) m_BodyAnimController->FaceRight();
}

void BirdieController::FreezeHorizontalMovement(bool enable) { m_Body->freezeX = enable; }
void BirdieController::EnableRiverGravityScale(bool enable) {
    m_Body->gravityScale = enable ? riverJumpGravityScale : m_DefaultGravityScale;
}

// ---- Sounds and effects

void BirdieController::Tweet() { SoundManager::Instance()->PlaySoundBirdieTweet(); }
void BirdieController::ShortTweet() { SoundManager::Instance()->PlaySoundBirdieShortTweets(); }

void BirdieController::Frustrated() {
    SoundManager::Instance()->PlaySoundBirdieFrustrated();
    // Not awaited, so the single hop after a wrong answer can begin while the sad clip plays. The
    // animator is tested here because ShowMood uses it unchecked.
    if (myAnimator) ShowMood("sad", SadSeconds);
}

// No landing interrupts it.
Routine BirdieController::ShowMood(const char* clip, float seconds) {
    // The flag is tied to the routine's scope, so it drops when the routine ends, also if it is
    // stopped early.
    const RaisedFlag inMood(m_IsInMood);
    co_await Frame();  // the animator is still to see that the flight is over
    myAnimator->Play(clip);
    co_await Seconds(seconds);
    // Returns to idle only if the mood's clip is still playing; another clip begun in the meantime
    // is left to run.
    if (myAnimator->State() == clip) myAnimator->Play("idle");
}

// A soft, slightly varied volume for landings that the jump routines report themselves, with no
// contact speed to work from.
void BirdieController::PlayLandindSound() { OnLanding(Random::Float(0.1f, 0.15f)); }

void BirdieController::OnLanding(float volume) {
    // Landing sounds are off until EnableLandingSound(true) is called, and this holds for steps
    // and contacts too.
    if (!m_EnableLandingSound) return;
    SoundManager& sounds = *SoundManager::Instance();
    sounds.PlaySoundBirdieLanding(std::min(volume, sounds.landingVolumeMax));
}

void BirdieController::ShowParticleEffect(EffectType type) { ShowParticleEffect(type, MyPosition() + Vector3(0, BodyMiddle)); }

void BirdieController::ShowParticleEffect(EffectType type, Vector3 position) {
    if (const auto effects = CachePuzzleEffects::Instance()) effects->ShowEffect(type, position);
}

void BirdieController::OnVictory() {
    ShowParticleEffect(EffectType::BirdPuzzleEndCelebration);
    SoundManager::Instance()->PlaySoundConfettiPop();
    SoundManager::Instance()->PlaySoundPuzzlePerfect();
    // Sings for 6 s beside whatever the caller does next, such as the victory hops that Celebrate
    // starts.
    if (myAnimator) ShowMood("singing", SingingSeconds);
}

void BirdieController::OnWrongAnswer() { PuzzleController::Instance()->OnWrongAnswer(); }
