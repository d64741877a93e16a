/*
 * Activate judges the answer first, then lets the bird jump if there are answer colliders to jump
 * on. The judgement leaves two results, m_AnswerIsCorrect and m_FirstWrongStepIndex, and PlanJumps
 * turns them into an outcome and the last step to jump to. StartJumping runs the rest in order:
 * wait for the zoom, take off, hop, then branch on the outcome. LandOn rewards the steps on the
 * way, and a wrong block is thrown out of its slot unless it is fixed or on a pillar.
 */
#include "game/puzzle/types/scale/birdie_staircase_controller.h"

#include <algorithm>

#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/pieces/falling_note_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(BirdieStaircaseController, BirdieBaseController)

namespace {
constexpr int MostBarsWithoutScrolling = 2;
}  // namespace

void BirdieStaircaseController::Activate() {
    PrepareNoteMovementForJumping();
    m_AnswerIsCorrect = AnswerEqualsSolution(FindMelodyAnswerObjects());
    PuzzleScreenController::Instance()->SetPuzzleAnswerFirework(m_AnswerIsCorrect);
    const bool isJumping = CollectAnswerColliders();
    BirdieBaseController::Activate(isJumping);
    if (isJumping) {
        m_BirdieController->DisableNoteCollisions();
        StartJumping();
    } else {
        OnFirstNoteEmpty();
    }
}

// ---- Judging

bool BirdieStaircaseController::AnswerEqualsSolution(const Objects& answer) {
    m_FirstWrongStepIndex = -1;
    // A free puzzle, or one without solution notes, accepts whatever is there, and the index stays
    // at -1.
    if (m_PuzzleController->isFreeSolution || m_PuzzleController->SolutionNotes().empty()) return true;
    for (int index = 0; index < std::ssize(answer); ++index) {
        const auto block = answer[index]->Get<NoteObject>();
        // A wrong block ends the search at once and overwrites the index of an earlier gap. For
        // right, empty, right, wrong the result is 3; without the wrong block at the end it would
        // be 1.
        if (block && !IsRightBlock(*block, index)) {
            m_FirstWrongStepIndex = index;
            return false;
        }
        if (!block && m_FirstWrongStepIndex < 0) m_FirstWrongStepIndex = index;
    }
    return m_FirstWrongStepIndex < 0;
}

bool BirdieStaircaseController::IsRightBlock(const NoteObject& block, int index) const {
    const std::vector<float>& lengths = m_PuzzleController->SolutionLength();
    // A joker is wrong even if its notes fit. Lengths are compared only where the solution has
    // them, and then exactly.
    if (block.IsJokerNote() || (!lengths.empty() && block.NoteLengthMultiplier() != lengths.at(index))) return false;
    // The order of notes in a chord doesn't matter, but their number does: C E G matches G C E,
    // and not C E.
    return std::ranges::is_permutation(block.noteGroup.notes, m_PuzzleController->SolutionNotes().at(index).notes);
}

void BirdieStaircaseController::PlanJumps() {
    const int wrong = m_FirstWrongStepIndex, toSolve = m_PuzzleController->NoteToSolveIndex();
    m_Outcome = m_AnswerIsCorrect ? EOutcome::Correct : EOutcome::Incomplete;
    m_LastJumpIndex = m_LastSolutionNoteBlockIndex;
    // A first fault behind the last block is only a missing end. With the last block at 3 and the
    // fault at 4, the bird jumps to 3 and the outcome stays Incomplete.
    if (m_AnswerIsCorrect || wrong > m_LastSolutionNoteBlockIndex) return;
    if (m_PuzzleController->IsOneByOneModeActivated() && toSolve != wrong) {
        // One by one, a fault at another step than the one to solve isn't punished: the bird stops
        // at the step to solve, still Incomplete.
        m_LastJumpIndex = toSolve;
    } else {
        m_Outcome = EOutcome::Wrong;
        m_LastJumpIndex = wrong;
    }
}

// ---- Jumping

Routine BirdieStaircaseController::StartJumping() {
    co_await WaitForAutoZoom();
    TakeOff();
    co_await HopOverAnswer();

    FinalNoteBlockJump(m_AnswerIsCorrect);
    if (m_Outcome == EOutcome::Correct) {
        OnJumpingOnCorrectAnswer(FinalJumpTime(m_LastJumpIndex));
        co_return;
    }
    ShowDictationCreatureFrustrated();
    ScrollBackToStart();
    StopSoloJumpTracks();
    if (m_Outcome == EOutcome::Wrong) {
        OnWrongAnswer(*m_AnswerObjects.at(m_LastJumpIndex)->Get<NoteObject>());
    } else {
        OnJumpingOnPartialAnswer();
    }
    while (IsActive()) co_await Step();
    // Reached only after a wrong or partial run, once the controller is no longer active; a
    // correct run has returned above.
    SetNoteMovementForJumping(m_AnswerObjects, false);
}

void BirdieStaircaseController::TakeOff() {
    SetNoteMovementForJumping(m_AnswerObjects, true);
    // Has to come before the jump curve and the track notes, which both take m_LastJumpIndex from
    // it.
    PlanJumps();
    m_BirdieController->CreateJumpCurve(m_AnswerObjects, m_LastJumpIndex, m_DefaultJumpDuration);
    if (const auto hints = PuzzleTutorialManager::Instance(); hints && m_AnswerIsCorrect) hints->SetPuzzleSolved();
    if (PuzzleController::Instance()->CurrentPuzzleBarCount() > MostBarsWithoutScrolling) {
        PuzzleCameraHandler::Instance()->SetAutoScrollToEndPoint(m_TotalSongScrollingDuration);
    }
    UpdatePuzzleTrackNotes(m_LastJumpIndex);
    m_PuzzleController->PlayPuzzleTracks();
    ShowJumpStartEffects();
    m_BirdieController->SetJumpAnimation(false);
}

void BirdieStaircaseController::LandOn(int index) {
    // The wrong step gets no particles, colour or confirmation. In a correct answer the index is
    // -1 and matches no step.
    if (index == m_FirstWrongStepIndex) return;
    m_BirdieController->ShowParticleEffect(EffectType::NoteBlockJump, m_AnswerObjects.at(index)->Position());
    m_PuzzleController->UpdateSongNoteColor(index);
    m_PuzzleController->ConfirmAnsweredNote(index);
}

// A pillar's block stays where it is, and costs a heart like any other.
void BirdieStaircaseController::OnWrongAnswer(NoteObject& block) {
    ShowWrongNoteBlockEffect();
    const bool isOnPillar = block.PillarController();
    // A pillar's block is left out here even if it is fixed, so OnJumpingOnWrongAnswer gets false
    // for it, as for a loose block.
    const bool isFixedNote = !isOnPillar && block.IsFixed();
    if (!isOnPillar && !isFixedNote) ThrowOut(block);
    OnJumpingOnWrongAnswer(isFixedNote);
}

void BirdieStaircaseController::ThrowOut(NoteObject& block) {
    Grabbable& piece = *block.GetGrabbable();
    // A block held by a slot is let go by the slot; one that is snapped to something else, or to
    // nothing, lets go by itself. Either way this comes before it falls or turns unstable.
    if (SnapController* slot = piece.snappedTo ? piece.snappedTo->Get<SnapController>().Get() : nullptr) {
        slot->ReleaseSnappedObject();
    } else {
        piece.ReleaseSnap();
    }
    if (DrawsUnstable(Tuner::Instance()->isMelodyWrongNoteDistortedEffect)) {
        m_PuzzleController->CreateUnstableNote(block);
    } else {
        piece.FallingNoteScript()->Fall();
    }
    block.isMuted = true;
}
