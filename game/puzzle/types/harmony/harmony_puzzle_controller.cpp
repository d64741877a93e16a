/*
 * Holds what puzzles of simultaneous notes need: choosing a root, counting along the scale from
 * it, testing whether the instrument can play the result, and registering slots. Note::Z stands
 * for no note throughout, as a request to draw a root and as the answer beyond the scale, so
 * results of ScaleNoteAbove need a test such as IsPlayable.
 */
#include "game/puzzle/types/harmony/harmony_puzzle_controller.h"

#include <algorithm>

#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/creatures/dictation_creature_spawner.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"

COMPONENT(HarmonyPuzzleController, PuzzleBaseController)

int HarmonyPuzzleController::GetTotalNoteCount() const { return std::ssize(m_SongNoteStepObjects) + std::ssize(m_NoteObjects); }

void HarmonyPuzzleController::InitAsLastThing() {
    PuzzleBaseController::InitAsLastThing();
    GridManager::Instance()->HidePuzzleGrid();
}

void HarmonyPuzzleController::SetDictationPosition() {
    PuzzleBaseController::SetDictationPosition();
    const auto spawner = Owner().GetInChildren<DictationCreatureSpawner>();
    // Moves x and y and keeps the creature's depth; if either is missing, the position from the
    // base stays.
    if (spawner && Creature()) Creature()->Owner().SetPositionXY(spawner->Owner().Position().XY());
}

Note HarmonyPuzzleController::TakeRoot(Note recordRoot) {
    NoteManager& notes = *NoteManager::Instance();
    if (recordRoot == Note::Z) return notes.GetValidBaseNote();
    notes.RemoveValidBaseNote(recordRoot);
    return recordRoot;
}

Note HarmonyPuzzleController::ScaleNoteAbove(Note root, int steps) {
    // Returns the root even if it lies outside the scale, which the search below could not do.
    if (steps == 0) return root;
    // Must be sorted upwards for the binary searches. In a scale of 60, 62, 64, 65 a root of 63
    // starts at index 1 for steps up and 2 for steps down, so one step up gives 64 and one down
    // 62.
    const std::vector<Note>& scale = NoteManager::Instance()->ScaleNotes();
    // A root outside the scale counts from between its neighbours.
    const auto from = steps > 0 ? std::ranges::upper_bound(scale, root) - scale.begin() - 1
                                : std::ranges::lower_bound(scale, root) - scale.begin();
    return from + steps >= 0 && from + steps < std::ssize(scale) ? scale[from + steps] : Note::Z;
}

bool HarmonyPuzzleController::IsPlayable(Note note) {
    // Z is tested first, so the instrument is never asked about it.
    return note != Note::Z &&
           InstrumentManager::Instance()->IsSupportedNote(GameController::Instance()->currentPuzzleInstrument, note);
}

void HarmonyPuzzleController::AddSlot(SnapController& slot, Note correctNote) {
    slot.SetCorrectNotes(correctNote);
    slot.SetSnapGridLength(1);
    // Object and controller are added together to keep the two lists in step; the first also feeds
    // GetTotalNoteCount.
    m_SongNoteStepObjects.push_back(&slot.Owner());
    m_SongSnapControllers.push_back(&slot);
}
