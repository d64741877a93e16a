/*
 * Builds a dictation puzzle from a melody record: first the dictation, then a floating block for
 * each slot, then decoys, which are shuffled in with the rest. The pillar variant runs the same
 * sequence but replaces some of its steps, so that open steps become pillars and no floating
 * blocks are made.
 */
#include "game/puzzle/types/melody/fixed_melo_dict_controller.h"

#include "game/music/catalogue/puzzle_data.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_extra_note_manager.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"

COMPONENT(FixedMeloDictController, MelodyPuzzleController)
COMPONENT(FixedMeloDictPillarController, FixedMeloDictController)

void FixedMeloDictController::Create(const PuzzleMelodyData& record) {
    // CreateFloatingNotes goes through the slots, so the dictation has to be built before it.
    BuildDictation(record);
    CreateFloatingNotes();
    InitAsLastThing();
    m_Avatar->Init(*this);
}

void FixedMeloDictController::CreateFloatingNotes() {
    for (const Ref<SnapController>& slot : m_SongSnapControllers)
        AddFloatingNote({slot->CorrectNotes()}, slot->LengthMultiplier());
    // Decoys are added before the shuffle; added after it, they would stand together at the end.
    CreateDecoys();
    ShuffleFloatingNotes();
}

// A single decoy is never a joker.
void FixedMeloDictController::CreateDecoys() {
    const int count = GetExtraNotesAmount();
    if (count <= 0) return;
    PuzzleExtraNoteManager& decoys = *PuzzleExtraNoteManager::Instance();
    decoys.ActivateMelody({m_SolutionNotes, m_SolutionNoteLengthMultiplier}, count);
    const std::vector<float>& lengths = m_ExtraNoteLengthPool;
    for (size_t index = 0; const Note note : decoys.SelectedAdditionalNotes()) {
        // Lengths from the pool are dealt out in turn and start over when they run out: with two
        // lengths, three decoys get the first, the second and the first again.
        const float length = lengths.empty() ? decoys.SelectAdditionalNoteLength() : lengths[index++ % lengths.size()];
        NoteObject& block = AddFloatingNote(decoys.SelectAdditionalNoteGroup(note), length);
        if (count >= 2) block.SetAsJokerNote();
    }
}

void FixedMeloDictPillarController::Create(const PuzzleMelodyData& record) {
    // The base calls the overridden BuildRest, BuildOpenStep and CreateFloatingNotes of this
    // class; camera and boundaries are set once everything stands.
    FixedMeloDictController::Create(record);
    SetPillarPuzzleCameraPosition();
    SetPillarBoundaries();
}

void FixedMeloDictPillarController::BuildRest(Vector3 position, float lengthMultiplier) {
    Object& rest = CreateEmptyNote(position, lengthMultiplier);
    // The rest keeps its object, and with it its place, even when its sprites are hidden.
    if (!TunerPuzzles::Instance()->enablePillarPuzzleEmptyNotes) DisableNoteObjectSprites(rest);
}

void FixedMeloDictPillarController::BuildOpenStep(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier) {
    CreateNotePillar(position, noteGroup).SetNoteLengthMultiplier(lengthMultiplier);
}
