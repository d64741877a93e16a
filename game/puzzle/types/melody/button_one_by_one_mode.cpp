/*
 * Turns the one-by-one mode on and off and sounds the step being asked for. The puzzle holds the
 * real state; m_IsModeOn follows it and picks the button's face. Taps, the puzzle's own forced
 * calls and the solving of the puzzle all go through OneByOneSwitch, which is a toggle, so callers
 * that want a certain state must check first.
 */
#include "game/puzzle/types/melody/button_one_by_one_mode.h"

#include "engine/interface/image.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/keyboards/keyboards.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"

COMPONENT(ButtonOneByOneMode, CoveredButton, face, spriteOff, spriteOn, OnClick)

namespace {
// In sixteenths.
int StepsOf(float lengthMultiplier) {
    // Quarter and half are exact as floats, so == is reliable here. Any other length, longer ones
    // too, becomes one full beat.
    const bool isShort = lengthMultiplier == 0.25f || lengthMultiplier == 0.5f;
    return isShort ? static_cast<int>(lengthMultiplier * InstrumentManager::Beat) : InstrumentManager::Beat;
}

void ShowPianoDictationEffect(std::span<const Note> notes, int noteLength) {
    VirtualInstrumentManager* keyboard = ActiveKeyboard();
    if (!keyboard || !keyboard->IsShowing()) return;
    for (const Note note : notes) keyboard->ShowDictationNoteKey(note, noteLength);
}
}  // namespace

void ButtonOneByOneMode::OnClick() {
    const auto puzzle = PuzzleBaseController::Instance();
    if (!puzzle || !puzzle->IsPuzzleStarted()) return;
    // Read before the switch, so a mode that is on now reports being disabled.
    if (m_IsModeOn) {
        AnalyticsManager::Instance()->SendPuzzleOneByOneDisabledEvent(false);
    } else {
        AnalyticsManager::Instance()->SendPuzzleOneByOneEnabledEvent(false);
    }
    // A tap by hand takes over from a forced mode, whichever way it switches.
    m_IsOneByOneForced = false;
    OneByOneSwitch();
}

void ButtonOneByOneMode::PuzzleSolved() {
    m_IsOneByOneForced = false;
    // Without the test the toggle would turn the mode on in a puzzle that is already solved.
    if (m_IsModeOn) OneByOneSwitch();
}

void ButtonOneByOneMode::SetButtonVisibleState(bool show) {
    Owner().SetActive(show && PuzzleBaseController::IsOneByOneLevelType());
    const auto puzzle = PuzzleBaseController::Instance();
    // Brings the face in line with the puzzle; without a puzzle the mode shows as off.
    SetModeOn(puzzle && puzzle->IsOneByOneModeActivated());
}

void ButtonOneByOneMode::OneByOneSwitch() {
    PuzzleBaseController& puzzle = *PuzzleBaseController::Instance();
    const bool isCompose = IsPuzzleKind(ELevelType::Compose);
    // In Compose, a tap on a creature that is not ready stops its dictation, so the running one is
    // ended before the tap below asks for a new one.
    if (isCompose) puzzle.StopDictation();
    SetModeOn(!puzzle.IsOneByOneModeActivated());
    if (!m_IsModeOn) return puzzle.DeactivateOneByOneMode();

    puzzle.ActivateOnebyOneMode();
    // When a hint is due, the mode is on but no note is sounded from here.
    if (puzzle.IsOneByOneHintDue()) return;
    if (isCompose) {
        NotNone(puzzle.DictationAnimalController())->OnColliderTouchDown();
    } else {
        PlaySolutionNote();
    }
}

void ButtonOneByOneMode::SetModeOn(bool isOn) {
    m_IsModeOn = isOn;
    face->SetSprite(isOn ? spriteOn : spriteOff);
}

void ButtonOneByOneMode::PlaySolutionNote() {
    const SnapController* slot = PuzzleBaseController::Instance()->CurrentSnapToSolve();
    if (!slot) return;
    const PuzzleNotePillarController* pillar = slot->PillarController();
    // A slot in a pillar sounds the pillar's whole solution, any other slot its own correct notes.
    // With no slot left to solve, nothing sounds.
    const std::vector<Note>& notes = pillar ? pillar->SolutionNoteArray() : slot->CorrectNotes();
    const int length = StepsOf(slot->LengthMultiplier());
    InstrumentManager::Instance()->PlayMultiple(GameController::Instance()->currentPuzzleInstrument, notes, length);
    ShowPianoDictationEffect(notes, length);
}
