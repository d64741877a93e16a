/*
 * Judges the row of phrase blocks and sends the bird hopping along it. Activate turns away a row
 * that begins with a gap, works out the verdict and the last phrase, then starts the jump routine.
 * That routine prepares the jump curve and the track up to the stopping point, and after the hops
 * picks one of three endings: solved, wrong block or incomplete. LandOn tells it through a shared
 * flag whether the wrong block was reached, so the flag is cleared before the hops and read after
 * them.
 */
#include "game/puzzle/types/compose/birdie_song_arrange_controller.h"

#include <algorithm>
#include <ranges>

#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/builder/puzzle_melody_block_data.h"
#include "game/puzzle/pieces/falling_note_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_melody_pool.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(BirdieSongArrangeController, BirdieBaseController)

namespace {

bool IsSlot(const Ref<Object>& entry) { return entry->Get<SnapController>(); }
bool IsPhrase(const Ref<Object>& entry) { return entry->Get<MelodyObject>(); }

}  // namespace

void BirdieSongArrangeController::Activate() {
    m_PuzzleController->StopDictation();
    m_PuzzleController->StopNoteBlockMelodies();
    PrepareNoteMovementForJumping();
    const Objects& answer = FindMelodyAnswerObjects();
    // Entries that are neither slot nor phrase don't count: such an entry, then a slot, then a
    // phrase compares 1 <= 2 and is an empty start. Without a phrase the second search returns the
    // end, so the test holds too, and the code below can rely on a phrase being there.
    if (std::ranges::find_if(answer, IsSlot) <= std::ranges::find_if(answer, IsPhrase)) {
        BirdieBaseController::Activate(false);
        FirstNoteEmpty();
        return;
    }

    BirdieBaseController::Activate(true);
    m_BirdieController->EnableNoteCollisions(answer);
    m_AnswerIsCorrect = AnswerEqualsSolution(answer);
    const auto hints = PuzzleTutorialManager::Instance();
    if (hints && m_AnswerIsCorrect) hints->SetPuzzleSolved();
    // Entries behind the last phrase are skipped, so phrase, phrase, slot gives 1. The walk back
    // ends because a row without a phrase has returned above.
    m_LastNoteIndex = std::ssize(answer) - 1;
    while (!IsPhrase(answer[m_LastNoteIndex])) --m_LastNoteIndex;
    PuzzleScreenController::Instance()->SetPuzzleAnswerFirework(m_AnswerIsCorrect);
    StartJumping();
}

bool BirdieSongArrangeController::AnswerEqualsSolution(const Objects& answer) {
    if (!BirdieBaseController::AnswerEqualsSolution(answer)) return false;
    const auto gap = std::ranges::find_if(answer, IsSlot);
    // A free solution may leave slots empty; otherwise the first gap becomes the wrong step,
    // although the base comparison was content.
    if (gap == answer.end() || m_PuzzleController->isFreeSolution) return true;
    m_FirstWrongStepIndex = static_cast<int>(gap - answer.begin());
    return false;
}

// From the second phrase on, where the camera sets out.
void BirdieSongArrangeController::SetTotalSongScrollindDuration() {
    const PuzzleMelodyPool& pool = *PuzzleMelodyPool::Instance();
    const std::vector<PuzzleMelodyBlockData>& phrases = m_PuzzleController->SolutionMelodyBlockData();
    m_TotalSongScrollingDuration = 0;
    for (const PuzzleMelodyBlockData& phrase : phrases | std::views::drop(1)) {
        m_TotalSongScrollingDuration +=
            pool.GetMelodyDurationWithTailBlocks(pool.GetMelodyIndex(phrase.melodyName), phrase.melodyTailLengthMultiplier);
    }
    bool hasBegun = false, isEmptyBar = false;
    for (const NoteGroup& step : m_PuzzleController->SolutionNotes()) {
        isEmptyBar = step.notes.at(0) == Note::Z;
        // Bars before the first sounding step add nothing. For empty, sounding, empty, sounding,
        // one empty-bar jump is added here, and one default jump below because the last step
        // sounds.
        if (isEmptyBar && hasBegun) m_TotalSongScrollingDuration += m_EmptyBarJumpDuration;
        hasBegun = hasBegun || !isEmptyBar;
    }
    if (!isEmptyBar) m_TotalSongScrollingDuration += m_DefaultJumpDuration;
}

int BirdieSongArrangeController::LastBlockToJumpOn() const {
    if (m_AnswerIsCorrect) return m_LastNoteIndex;
    const bool isAhead =
        m_PuzzleController->IsOneByOneModeActivated() && m_FirstWrongStepIndex != m_PuzzleController->PhraseBlockIndexToSolve();
    // In one-by-one mode, a wrong step other than the phrase to solve stops the bird a block
    // short: 3 gives 2, and 0 stays 0. Otherwise it goes as far as the wrong block, or to the last
    // phrase if that comes first: last 2 and wrong 3 give 2, which ends as an incomplete answer.
    return isAhead ? std::max(m_FirstWrongStepIndex - 1, 0) : std::min(m_LastNoteIndex, m_FirstWrongStepIndex);
}

Routine BirdieSongArrangeController::StartJumping() {
    co_await WaitForAutoZoom();
    SetNoteMovementForJumping(m_AnswerObjects, true);
    const int last = LastBlockToJumpOn();
    m_BirdieController->CreatePhraseBlockJumpCurve(m_AnswerObjects, last, m_DefaultJumpDuration);
    // No more than it jumps on: the track queues its notes ahead, and they would sound after it has turned back.
    m_MainTrackPlaybackNotes.assign(m_AnswerObjects.begin(), m_AnswerObjects.begin() + last + 1);
    m_PuzzleController->UpdatePuzzleTrackNotes(m_MainTrackPlaybackNotes);
    m_PuzzleController->PlayPuzzleTracks();
    ShowJumpStartEffects();
    m_BirdieController->SetJumpAnimation(false);
    m_HasLandedOnWrongBlock = false;
    m_Landings = 0;
    co_await HopOverAnswer();

    FinalNoteBlockJump(m_AnswerIsCorrect);
    if (m_AnswerIsCorrect) {
        OnJumpingOnCorrectAnswer(std::max(m_BirdieController->PhrasePuzzleGoalJumpDuration(), m_DefaultJumpDuration));
        co_return;
    }
    if (m_HasLandedOnWrongBlock) {
        JumpWithWrongAnswer(m_AnswerObjects.at(m_FirstWrongStepIndex));
    } else {
        IncompleteAnswer();
    }
    while (!m_BirdieController->IsReady()) co_await Step();
    // A solved answer has returned before this. The blocks stay movable until the bird is ready,
    // as the wrong-answer routine isn't awaited and runs beside this one.
    SetNoteMovementForJumping(m_AnswerObjects, false);
}

void BirdieSongArrangeController::LandOn(int index) {
    // This counts hops, not blocks, as a block can take several. The equality lets the scroll
    // start just once, one hop early: a landing step of 5 starts it on the fourth landing.
    if (++m_Landings == m_BirdieController->SecondPhraseBlockLandingStep() - 1 && !Tuner::Instance()->enablePuzzleEndScenario)
        PuzzleCameraHandler::Instance()->SetAutoScrollToEndPoint(m_TotalSongScrollingDuration);
    const Vector3 place = m_AnswerObjects.at(index)->Position();
    if (!m_AnswerIsCorrect && index == m_FirstWrongStepIndex) {
        m_HasLandedOnWrongBlock = true;
        return ShowWrongNoteBlockEffect(place);
    }
    m_BirdieController->ShowParticleEffect(EffectType::NoteBlockJump, place);
    m_PuzzleController->ConfirmAnsweredNote(index);
}

Routine BirdieSongArrangeController::JumpWithWrongAnswer(Ref<Object> block) {
    Grabbable& piece = *block->Get<Grabbable>();
    const bool isFixed = piece.isFixed;
    // A fixed block keeps its place; a loose one is released from its slot, falls if it has the
    // script for it, and is muted.
    if (!isFixed) {
        piece.snappedTo->Get<SnapController>()->ReleaseSnappedObject();
        if (FallingNoteBehaviour* falling = piece.FallingNoteScript()) falling->Fall();
        block->Get<NoteObject>()->isMuted = true;
    }
    TurnBack();
    co_await OnJumpingOnWrongAnswer(isFixed);
}

void BirdieSongArrangeController::IncompleteAnswer() {
    TurnBack();
    OnJumpingOnPartialAnswer();
}

void BirdieSongArrangeController::TurnBack() {
    ShowDictationCreatureFrustrated();
    ScrollBackToStart();
    StopSoloJumpTracks();
}

Routine BirdieSongArrangeController::FirstNoteEmpty() {
    co_await OnFirstNoteEmpty();
    // The camera is set to invalid only once the reaction to the empty start has finished.
    PuzzleCameraHandler::Instance()->SetToInvalid();
}
