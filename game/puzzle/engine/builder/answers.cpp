// What a PuzzleBaseController does with the steps that the bird lands on, and its one-by-one mode.

#include <algorithm>

#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/pieces/unstable_chord_controller.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

namespace {
// The step itself, or the top of the pillar on which it stands.
SnapController* SlotOf(const Object* step) { return step ? step->GetInParents<SnapController>() : nullptr; }

// Null counts as nothing to solve, so the result of a failed SlotOf can be passed straight in.
bool IsToSolve(const SnapController* slot) { return slot && slot->IsVisibleSnapGrid() && !slot->NoteAnswerConfirmed(); }

// A pillar's block counts as fixed from the start.
bool IsUnset(const SnapController* slot) {
    if (!slot || slot->NoteAnswerConfirmed()) return false;
    // A pillar's slot has to be let through here, since the test of isFixed below would drop it.
    // An empty slot leaves here too, so below this line there is a piece to look at.
    if (slot->IsGridSlotEmpty() || slot->PillarController()) return true;
    const auto piece = slot->currentlySnapped->Get<Grabbable>();
    return !piece || (!piece->isFixed && !piece->IsDisabled());
}

// Gives 0 when nothing matches, just as for a match at the front, so the result alone doesn't tell
// that everything is solved.
template <class List, class Test>
int IndexOfFirst(const List& list, Test test) {
    const auto found = std::ranges::find_if(list, test);
    return found == list.end() ? 0 : static_cast<int>(found - list.begin());
}
}  // namespace

// ---- Confirming

void PuzzleBaseController::ConfirmAnsweredNote(int index) {
    SnapController* slot = SlotOf(StepAt(index));
    // A slot that is already confirmed is left alone, so landing on it again neither fixes the
    // note twice nor resets the mistakes.
    if (!IsToSolve(slot) || slot->IsSnappedGrabbableDisabled()) return;
    slot->SetNoteAnswerConfirmed(true);
    slot->FixNoteOnConfirm();
    OnAnswerConfirmed();
}

// The index counts river slots here, not song steps, and one out of range is ignored. Unlike
// ConfirmAnsweredNote it doesn't ask whether the slot is visible, and it also disables the piece
// once that is fixed.
void PuzzleBaseController::ConfirmAnsweredRiverNote(int index) {
    SnapController* slot =
        index >= 0 && index < std::ssize(m_RiverSnapControllers) ? m_RiverSnapControllers[index].Get() : nullptr;
    if (!slot || slot->NoteAnswerConfirmed() || slot->IsSnappedGrabbableDisabled()) return;
    slot->SetNoteAnswerConfirmed(true);
    slot->FixNoteOnConfirm();
    slot->SetGrabbableDisabled();
    OnAnswerConfirmed();
}

// For answers that are loose blocks without a slot: the block gets a fixed one, made for its
// index. The index must lie within the list. A block that is already fixed or disabled is passed
// over.
void PuzzleBaseController::ConfirmAnsweredRiverNote(const Objects& answerObjects, int index) {
    const Object& answer = *answerObjects.at(index);
    const auto piece = answer.Get<Grabbable>();
    const auto block = answer.Get<NoteObject>();
    if (!piece || !block || piece->isFixed || piece->IsDisabled()) return;
    CreateSnapFixedWaterNote(*block, index);
    OnAnswerConfirmed();
}

// Each way of confirming ends here. With the tuner's switch on, one right answer wipes out the
// mistakes made before it.
void PuzzleBaseController::OnAnswerConfirmed() {
    if (m_Avatar && TunerPuzzles::Instance()->isResetMistakesAfterCorrectNoteBlock) m_Avatar->ResetMyPuzzleMistakes();
}

void PuzzleBaseController::CreateUnstableNote(NoteObject& block) {
    const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
    block.Get<UnstableChordController>()->Init(instrument, block.noteGroup, block.NoteLengthMultiplier());
}

int PuzzleBaseController::NoteToSolveIndex() const {
    return IndexOfFirst(m_SongNoteStepObjects, [](const Object* step) { return IsToSolve(SlotOf(step)); });
}

int PuzzleBaseController::RiverNoteToSolveIndex() const {
    // Slots that hold an empty note are passed over, which NoteToSolveIndex doesn't do.
    return IndexOfFirst(m_RiverSnapControllers,
                        [](const SnapController* slot) { return IsToSolve(slot) && !slot->IsHoldingEmptyNote(); });
}

// ---- Colours and pulses

void PuzzleBaseController::UpdateSongNoteColors() {
    for (int index = 0; index < std::ssize(m_SongNoteStepObjects); ++index) UpdateSongNoteColor(index);
}

// A step is either a slot, which colours itself, or a block, which must then have a NoteObject. A
// block on a pillar leaves its colour to the pillar.
void PuzzleBaseController::UpdateSongNoteColor(int index) {
    const Object* step = StepAt(index);
    if (!step) return;
    if (const auto slot = step->Get<SnapController>()) return slot->UpdateNoteColor();
    NoteObject& block = *step->Get<NoteObject>();
    if (PuzzleNotePillarController* pillar = block.PillarController()) return pillar->ActivateNoteColor();
    block.ShowCorrectNoteColor();
}

void PuzzleBaseController::ShowAllSnapGuideEffects() {
    for (int index = 0; index < std::ssize(m_SongSnapGuideControllers); ++index) ShowSnapGuideEffect(index);
}

void PuzzleBaseController::ShowSnapGuideEffect(int index) {
    // The index may be out of range and a guide may be null; both are passed over silently.
    if (index < 0 || index >= std::ssize(m_SongSnapGuideControllers)) return;
    if (SnapGuideController* guide = m_SongSnapGuideControllers[index]) guide->Play();
}

void PuzzleBaseController::ReplaceSnapGuideEffect(SnapGuideController* oldEffect, SnapGuideController* newEffect) {
    auto& guides = m_SongSnapGuideControllers;
    // Searched from the back, so of several equal entries the last is replaced: with A, B, A and A
    // as the old effect, the list becomes A, B, new. Where it isn't listed, nothing changes.
    const auto last = std::find(guides.rbegin(), guides.rend(), oldEffect);
    if (last != guides.rend()) *last = newEffect;
}

// ---- One-by-one mode

bool PuzzleBaseController::IsOneByOneLevelType() {
    // A tutorial pack rules the mode out before the kind of puzzle is asked. After that, stairs,
    // melody and compose always have it, while a river puzzle needs note slots and must not be an
    // extreme song.
    if (SongDataManager::IsCurrentlyTutorialSongPack()) return false;
    if (IsPuzzleKind(ELevelType::Stairs, ELevelType::Melody, ELevelType::Compose)) return true;
    // The map's song mode is disregarded in a practice run, so an Extreme left set there doesn't
    // block the mode.
    const bool isExtremeSong =
        !SongDataManager::IsCurrentlyPracticeMode() && GameController::Instance()->mapSongMode == ESongMode::Extreme;
    return IsRiverPuzzleKind() && Tuner::Instance()->IsRiverPuzzleNoteSlots() && !isExtremeSong;
}

// Mistakes are reset on switching in either direction, so those made in one mode don't count in
// the other.
void PuzzleBaseController::SetIsOneByOneModeActivated(bool isActivated) {
    m_IsOneByOneModeActivated = isActivated;
    if (m_Avatar) m_Avatar->ResetMyPuzzleMistakes();
}

void PuzzleBaseController::ActivateOnebyOneMode() {
    SetIsOneByOneModeActivated(true);
    GoToNextNote();
    // The hint comes last, when GoToNextNote has already marked the slot to solve.
    if (IsOneByOneHintDue()) m_PuzzleTutorialOneByOne->Begin();
}

bool PuzzleBaseController::IsOneByOneHintDue() const {
    return m_PuzzleTutorialOneByOne && SaveManager::Instance()->IsFirstPuzzleTutorialOneByOne();
}

// Works on the list left by the last FindAllUnsetSnapNotes, without a new search. If the other
// slots were disabled, the whole list is enabled again; otherwise just the current slot.
void PuzzleBaseController::DeactivateOneByOneMode() {
    const bool areOthersDisabled = TunerPuzzles::Instance()->enableOneByOneDisabledNoteSlots;
    for (const Ref<SnapController>& slot : m_UnsetSnaps) {
        if (slot == m_CurrentSnapToSolve || areOthersDisabled) slot->EnableSlot();
    }
    SetIsOneByOneModeActivated(false);
}

void PuzzleBaseController::FindAllUnsetSnapNotes() {
    m_UnsetSnaps.clear();
    std::ranges::copy_if(m_SongSnapControllers, std::back_inserter(m_UnsetSnaps), IsUnset);
    // The list keeps the order of the song's slots, so its front is the first open one. With
    // nothing left open the current slot keeps its old value, which is why GoToNextNote looks at
    // the list and not at the slot.
    if (!m_UnsetSnaps.empty()) m_CurrentSnapToSolve = m_UnsetSnaps.front();
    if (IsPuzzleKind(ELevelType::Compose)) m_PhraseBlockIndexToSolve = NoteToSolveIndex();
}

void PuzzleBaseController::GoToNextNote() {
    FindAllUnsetSnapNotes();
    if (m_UnsetSnaps.empty()) return;
    // An earlier call may have disabled this slot as one of the others, so it is enabled before it
    // pulses.
    m_CurrentSnapToSolve->EnableSlot();
    m_CurrentSnapToSolve->ChangeGridColorAndPulse();
    m_CurrentSnapToSolve->ShowArrow();
    if (!TunerPuzzles::Instance()->enableOneByOneDisabledNoteSlots) return;
    // The front is the current slot, so the others start at 1. The return on an empty list above
    // is needed here too, since subspan(1) requires at least one entry.
    for (const Ref<SnapController>& slot : std::span(m_UnsetSnaps).subspan(1)) slot->DisableSlot();
}

// True only if this very call switches the mode on. With a limit of 3, a count of 2 gives false
// and 3 switches it on; a later call with 4 gives false, as long as the mode is still active.
bool PuzzleBaseController::ForceOneByOneModeByMistakes(int currentMistakes) {
    if (PuzzlePauseMenuController::Instance()->IsExitingPuzzle()) return false;
    if (currentMistakes < TunerPuzzles::Instance()->mistakesToForceOneByOne) return false;
    if (!IsOneByOneLevelType() || m_IsOneByOneModeActivated) return false;
    ButtonOneByOneMode& button = *ButtonOneByOneMode::Instance();
    // Marked as forced before the click is carried out, so that the flag already holds while the
    // click is handled.
    button.SetIsOneByOneForced(true);
    button.OnClickForced();
    AnalyticsManager::Instance()->SendPuzzleOneByOneEnabledEvent(true);
    return true;
}

SnapController* PuzzleBaseController::CurrentSnapToSolve() const { return m_CurrentSnapToSolve; }
