/*
 * Writes a test's own scale or melody into the record of a shipped puzzle, unlocks that puzzle and
 * has the pupil open its level. The record is changed before the level is entered, so the order
 * within each method matters. The remaining functions look at the running puzzle: they find a
 * loose block for a slot, and put tunes and steps into text that a test can compare.
 */
#include "tests/driver/builder_test.h"

#include "game/core/save/save_manager.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/ui/behaviours/params.h"
#include "tests/driver/pupil.h"

namespace {
// Copies the shipped puzzle's place into the caller's choice, so that the level entered afterwards
// is the one whose record is returned here. The other settings of the choice stay. The cast is to
// a reference, so a record of another kind throws instead of giving null.
template <class Record>
Record& PlaceOf(LevelChoice& choice, const LevelChoice& shipped) {
    choice.pack = shipped.pack, choice.level = shipped.level, choice.firstPuzzle = shipped.firstPuzzle;
    SaveManager::Instance()->SetPuzzleState(choice.pack, choice.level, choice.firstPuzzle, LevelState::unlocked);
    TunerPuzzles::Instance()->freeBlocksInEasyLevels.clear();  // the row holds as it is written
    return dynamic_cast<Record&>(
        *SongDataManager::Instance()->GetSongLevelPuzzles(choice.pack, choice.level).at(choice.firstPuzzle));
}
}  // namespace

void BuilderTest::StartScale(const ScaleRow& row, LevelChoice choice) {
    auto& record = PlaceOf<PuzzleScaleData>(choice, pupil.FindPuzzle(ELevelType::Stairs));
    record.scaleType = row.type, record.direction = row.direction, record.notesInScale = row.steps;
    record.missingNotes = row.missing, record.emptySlots = row.slots, record.extraFloatingNotes = row.decoys;
    pupil.StartLevel(choice);
}

void BuilderTest::EnterMelody(const MelodyRow& row, LevelChoice choice) {
    auto& record = PlaceOf<PuzzleMelodyData>(choice, pupil.FindPuzzle(ELevelType::Melody));
    record.extraFloatingNotes = row.decoys;
    record.Init();
    MelodyData& melody = *SongDataManager::Instance()->GetMelodyWithID(record.GetMelodyId());
    melody.Notes() = NoteManager::GetNoteGroups(row.notes);
    melody.LengthMultiplier() = NoteManager::GetNoteLength(row.lengths);
    TunerPuzzles::Instance()->melodyFixedNotes = {};
    pupil.EnterLevel(choice);
}

// Unlike EnterMelody, this returns only after the wait. A test that still wants to change
// something between entering and being ready calls EnterMelody and waits itself.
void BuilderTest::StartMelody(const MelodyRow& row, LevelChoice choice) {
    EnterMelody(row, choice);
    pupil.WaitUntilReady();
}

// Notes and length must both match. Of two equal blocks the first loose one is given, and once
// that is snapped, the next call gives the other.
NoteObject& BuilderTest::BlockFor(const SnapController& slot) {
    for (NoteObject* block : Pupil::LooseBlocks()) {
        const bool fits =
            block->noteGroup.notes == slot.CorrectNotes() && block->NoteLengthMultiplier() == slot.LengthMultiplier();
        if (fits && !block->SnappedTo() && !block->IsJokerNote()) return *block;
    }
    throw std::runtime_error("no block fits " + slot.Owner().Name());
}

std::string BuilderTest::Names(const HeardTune& tune) {
    std::vector<NoteGroup> groups;
    for (const HeardSound& sound : tune) {
        groups.emplace_back();
        for (const int note : sound.notes) groups.back().notes.push_back(static_cast<Note>(note));
    }
    return NoteManager::GetTextNoteGroups(groups);
}

std::string BuilderTest::Steps() {
    std::string text;
    // The index runs beside the step objects, so the solution needs a note group for each of them;
    // at() throws where it is shorter.
    for (int index = 0; const Object* step : Puzzle().SongNoteStepObjects()) {
        const std::string notes = NoteManager::GetTextNoteGroup(Puzzle().SolutionNotes().at(index++));
        text += (text.empty() ? "" : " ") + (step->GetInParents<SnapController>() ? "(" + notes + ")" : notes);
    }
    return text;
}
