/*
 * Plays out the bird's visit to an interval puzzle. Activate reads the single slot: an empty one
 * ends the attempt, a filled one starts the jump. On landing the music starts, and the answer
 * leads either to three rounds of hops and the merged result block, or to the mole ringing its own
 * pair and the answer being thrown out. The routines await one another, so each stage starts when
 * the one before is over.
 */
#include "game/puzzle/types/interval/birdie_interval_controller.h"

#include "engine/physics/rigid_body.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/note_interval_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/content_get.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"

COMPONENT(BirdieIntervalController, BirdieBaseController)

namespace {

constexpr int Rounds = 3;                      // in which the mole rings its own pair
constexpr int ShortSteps = 15, HopSteps = 25;  // a hop takes that long
constexpr Vector3 ResultOffset{0, -0.35f, 0}, ResultFloatTarget{0, -0.5f, 0};
constexpr float ResultSpeed = 8;

}  // namespace

void BirdieIntervalController::Init(PuzzleBaseController& levelController) {
    m_Mole = levelController.GetIntervalAnimalController();
    // Slot and fixed note must already exist, as at(0) throws on an empty list.
    m_SnapController = levelController.SongSnapControllers().at(0);
    m_FixedNoteObject = levelController.FixedNoteTransforms().at(0);
    BirdieBaseController::Init(levelController);
    // Works with m_PuzzleController of the base, so it follows the base's Init.
    CreateResultBlock();
    m_Mole->SetBirdie(m_BirdieController);
}

void BirdieIntervalController::CreateResultBlock() {
    Object& block =
        Instantiate(*PuzzleScreenController::Instance()->prefabIntervalResult, {.parent = &m_PuzzleController->Owner()});
    m_IntervalBlockScript = block.Get<NoteIntervalObject>();
    m_IntervalBlockScript->SetNote(m_PuzzleController->SolutionNotes().at(0));
    m_IntervalBlockScript->SetIsNeutralColor(true);
    m_IntervalBlockScript->ShowCorrectNoteColor();
    m_IntervalBlockScript->ResetHighlight();
    // Made ready in advance and hidden until ShowResultBlock.
    block.SetActive(false);
}

void BirdieIntervalController::Activate() {
    const Ref<Object> answerObject = m_SnapController->currentlySnapped;
    BirdieBaseController::Activate(answerObject != nullptr);
    if (!answerObject) {
        OnFirstNoteEmpty();
        return;
    }
    m_BirdieController->EnableNoteCollisions({answerObject});
    StartJumping(answerObject);
}

Routine BirdieIntervalController::StartJumping(Ref<Object> answerObject) {
    co_await WaitForAutoZoom();
    ShowJumpStartEffects();
    // Both notes of the pair are set for the jump here; the wrong answer undoes it, while the
    // right one hides them.
    SetNoteMovementForJumping({m_FixedNoteObject, answerObject}, true);
    const Ref<NoteObject> block = answerObject->Get<NoteObject>();
    // Judged before the jump, so a solved puzzle is locked while the bird is still on its way.
    const bool isCorrect = block->GetNote() == m_SnapController->GetCorrectNote(0);
    if (isCorrect) LockSolvedPuzzle();

    m_BirdieController->SetDefaultJumpTempo(true);
    co_await JumpTowardsPosition(block->topSide);
    // The tracks start at the landing, since the jump is awaited first.
    m_PuzzleController->PlayPuzzleTracks();
    m_PuzzleController->UpdateSongNoteColors();
    m_BirdieController->ShowLanding();
    if (isCorrect) {
        co_await OnCorrectInterval(answerObject);
    } else {
        co_await OnWrongInterval(answerObject);
    }
}

Routine BirdieIntervalController::OnCorrectInterval(Ref<Object> answerObject) {
    m_Mole->PlaySnappedNotes(EffectType::Notes);
    // Each round takes 15 + 25 = 40 steps, so the result appears after 120.
    for (int round = 0; round < Rounds; ++round) {
        co_await Steps(ShortSteps);
        m_Mole->Play();
        m_BirdieController->ShowFlyingAnimation(true);
        // Keeps the hop straight up, so the bird comes down on the same block.
        m_BirdieController->FreezeHorizontalMovement(true);
        m_Body->velocity = {0, m_BirdieController->idleHopForce};
        co_await Steps(HopSteps);
        m_BirdieController->ShowFlyingAnimation(false);
        m_Mole->PlaySnappedNotes(EffectType::Notes);
    }
    OnJumpingOnCorrectAnswer();
    ShowResultBlock(*answerObject);
}

void BirdieIntervalController::ShowResultBlock(Object& answerObject) {
    // Answer, slot and fixed note all disappear, so that the single result block takes their
    // place.
    answerObject.SetActive(false);
    m_SnapController->ShowSnapGrid(false);
    m_FixedNoteObject->SetActive(false);

    Object& result = m_IntervalBlockScript->Owner();
    // Starts 0.35 below the slot and keeps its own depth; the upward speed then makes it leap out.
    result.SetPositionXY((m_SnapController->Owner().Position() + ResultOffset).XY());
    result.SetActive(true);
    m_IntervalBlockScript->RefreshNoteFace();
    result.Get<FloatingBirdBehaviour>()->freeFloatTarget = ResultFloatTarget;
    result.Get<RigidBody>()->velocity = {0, ResultSpeed};
    result.Get<ContentGetNoteBlock>()->Activate();
}

Routine BirdieIntervalController::OnWrongInterval(Ref<Object> answerObject) {
    m_Mole->PlaySnappedNotes(EffectType::WrongAnswer);
    // Lets the wrong pair sound for 25 + 15 = 40 steps before the mole rings its own three times,
    // 15 steps apart.
    co_await Steps(HopSteps + ShortSteps);
    for (int round = 0; round < Rounds; ++round) {
        m_Mole->Play();
        co_await Steps(ShortSteps);
    }
    // The block leaves the slot before the normal movement of both notes returns.
    ThrowOut(*answerObject);
    SetNoteMovementForJumping({m_FixedNoteObject, answerObject}, false);
    StopSoloJumpTracks();
    co_await OnJumpingOnWrongAnswer();
}

void BirdieIntervalController::ThrowOut(Object& answerObject) {
    // Comes first in either case, so the slot is free for another try.
    m_SnapController->ReleaseSnappedObject();
    // A block that turns unstable is handed over entirely and gets no float target here; otherwise
    // it drifts back among the loose ones.
    if (DrawsUnstable(Tuner::Instance()->isIntervalWrongNoteDistortedEffect))
        return m_PuzzleController->CreateUnstableNote(*answerObject.Get<NoteObject>());
    answerObject.Get<FloatingBirdBehaviour>()->SetFloatingTarget();
}

void BirdieIntervalController::PuzzleVictoryFlyAway() {
    // The result block's own effect is ended before the bird leaves.
    m_IntervalBlockScript->Get<ContentGetNoteBlock>()->Deactivate();
    BirdieBaseController::PuzzleVictoryFlyAway();
}
