/*
 * Create turns a record into a staircase: it fixes the direction, builds the solution from the
 * scale, chooses the notes to leave out, and lays the steps. The order matters, since the missing
 * notes are picked from m_SolutionNotes, and the floating blocks are counted and made from the
 * slots that laying the steps has produced. BuildMissingStep and CreateFloatingNotes are virtual,
 * so the pillar version runs through the same Create with pillars for slots and no floating
 * blocks. The first hint setup pairs open slots with blocks that fit them.
 */
#include "game/puzzle/types/scale/staircase_controller.h"

#include <algorithm>

#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/row_texts.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_extra_note_manager.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

COMPONENT(StaircaseController, PuzzleBaseController)
COMPONENT(StaircasePillarController, StaircaseController)

void StaircaseController::Create(const PuzzleScaleData& record) {
    m_Direction = PuzzleDataUtils::GetScalePuzzleDirection(record) == 0 ? Direction::ascending : Direction::descending;
    Init();
    BuildSolution(RowTexts::Number(record.notesInScale, "notesInScale"));

    const int missingCount = RowTexts::Number(record.missingNotes, "missingNotes");
    const int decoyCount = RowTexts::OptionalNumber(record.extraFloatingNotes, "extraFloatingNotes") + ExtremeDecoyCount(record);
    BuildFixedNotes(ChooseMissingNotes(record, missingCount));
    // Slots that weren't built are made up for with decoys. If the record asks for 3 missing notes
    // and 2 decoys but only 2 slots exist, 3 + 2 - 2 gives 3 decoys, and with the 2 right blocks
    // there are still 5, as far as the limit allows.
    CreateFloatingNotes(DecoysWithinLimit(missingCount + decoyCount - static_cast<int>(m_SongSnapControllers.size())));
    InitAsLastThing();
    m_Avatar->Init(*this);
}

// From the key note in the instrument's own octave.
void StaircaseController::BuildSolution(int stepCount) {
    const NoteManager& notes = *NoteManager::Instance();
    const int octave = notes.CurrentScaleOctaveSize();
    // Raised by whole octaves until it reaches the instrument's base index. With 7 notes an
    // octave, a tonic at 2 and a base at 12, it goes to 9 and then 16.
    int tonic = notes.GetScaleNoteIndex(notes.GetCurrentScaleKey());
    while (tonic < notes.GetInstrumentBaseScaleNoteIndex()) tonic += octave;

    // At least one step, at most the octave with its closing tonic: in a scale of 7 notes, 20
    // becomes 8 and 0 becomes 1. So the solution isn't empty when ChooseMissingNotes takes its
    // last note.
    for (int step = 0; step < Clamp(stepCount, 1, octave + 1); ++step)
        m_SolutionNotes.push_back({{notes.ScaleNotes().at(tonic + step)}});
    if (m_Direction == Direction::descending) std::ranges::reverse(m_SolutionNotes);
    // The creature is optional. It gets the notes after the reversal, in the order of the steps.
    if (!m_DictationCreatureController) return;
    m_DictationCreatureController->SetSolutionNotes(m_SolutionNotes);
    m_DictationCreatureController->SetRepeatsDictation(true);
}

// The last one where the record names none that the staircase has.
std::vector<Note> StaircaseController::ChooseMissingNotes(const PuzzleScaleData& record, int missingCount) const {
    const EScalePuzzleType type = PuzzleDataUtils::GetScalePuzzleType(record);
    std::vector<Note> missing;
    if (type == EScalePuzzleType::missingFromSlots) {
        for (const int step : PuzzleDataUtils::GetScalePuzzleEmptySlots(record)) {
            // Records count steps from 1; numbers outside the staircase are skipped.
            if (step >= 1 && step <= std::ssize(m_SolutionNotes)) missing.push_back(FirstNote(m_SolutionNotes[step - 1]));
        }
    } else if (type == EScalePuzzleType::missingInBetween) {
        // Only the last step is kept out of the draw, so the first can go missing too. Of 8 steps,
        // 7 are candidates.
        std::transform(m_SolutionNotes.begin(), m_SolutionNotes.end() - 1, std::back_inserter(missing), FirstNote);
        Random::Shuffle(missing);
        missing.resize(Clamp<int>(missingCount, 0, std::ssize(missing)));
    }
    if (missing.empty()) missing.push_back(FirstNote(m_SolutionNotes.back()));
    missing.resize(std::min<size_t>(missing.size(), TunerPuzzles::Instance()->MostFreeBlocks()));
    return missing;
}

void StaircaseController::BuildFixedNotes(const std::vector<Note>& missingNotes) {
    for (int index = 0; index < std::ssize(m_SolutionNotes); ++index) {
        const Note note = FirstNote(m_SolutionNotes[index]);
        const Vector3 position = CalculateNoteBlockPosition(note, index, 1);
        // Steps are matched by note, so a note that is listed twice still makes one missing step.
        if (std::ranges::count(missingNotes, note)) {
            BuildMissingStep(position, note);
        } else {
            CreateFixedNote(position, note);
        }
    }
}

void StaircaseController::CreateFloatingNotes(int decoyCount) {
    PuzzleExtraNoteManager& decoys = *PuzzleExtraNoteManager::Instance();
    if (decoyCount > 0) decoys.ActivateStaircase(m_SolutionNotes, m_Direction == Direction::ascending);
    for (int decoy = 0; decoy < decoyCount; ++decoy) {
        // Note::Z stands for no decoy, so fewer may appear than were asked for.
        if (const Note note = decoys.GetExtraStaircaseNote(); note != Note::Z) AddFloatingNote({{note}}).SetAsJokerNote();
    }
    for (const Ref<SnapController>& slot : m_SongSnapControllers) AddFloatingNote({slot->CorrectNotes()});
    ShuffleFloatingNotes();
}

// Each hint gets a slot and a block of its own.
void StaircaseController::InitNoteDragSnapTutorial() {
    const std::vector<PuzzleTutorialController*> hints = Hints(EPuzzleTutorialType::NoteDragSnap);
    const std::vector<SnapController*> slots = OpenSlots();
    // Hints or slots left over are passed by. A slot without a fitting block leaves its hint
    // unused; the hint doesn't move on to the next slot.
    for (size_t index = 0; index < std::min(hints.size(), slots.size()); ++index) {
        if (NoteObject* block = FindFloatingNoteFor(*slots[index]))
            hints[index]->Init({.block = &block->Owner(), .slot = &slots[index]->Owner()});
    }
}

void StaircasePillarController::Create(const PuzzleScaleData& record) {
    // The base builds the steps first, through the overrides below; camera and boundaries are set
    // once the pillars stand.
    StaircaseController::Create(record);
    SetPillarPuzzleCameraPosition();
    SetPillarBoundaries();
}

void StaircasePillarController::BuildMissingStep(Vector3 position, Note note) {
    CreateNotePillar(position, {{note}}).SetNoteLengthMultiplier(1);
}
