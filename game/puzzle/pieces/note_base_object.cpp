/*
 * Holds what note blocks share: their length, their drawing order and the face they show.
 * ShowCorrectNoteFace chooses between label, drum picture and colour signs from the player's face
 * setting, the instrument and the kind of puzzle, and hands the result to `look`. Hiding is
 * lasting: once HideSprites has run, no face is shown until OnReset clears the flag.
 */
#include "game/puzzle/pieces/note_base_object.h"

#include "engine/drawing/sorting_group.h"
#include "engine/physics/collider.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/puzzle_kind.h"

COMPONENT(NoteBaseObject, Component, isMuted, isDisableTapSound, topSide, look, sortingOrderFrontAddition)

namespace {
bool AreRestsHidden() {
    const auto level = PuzzleController::Instance();
    return level && level->IsPillarPuzzle() && !TunerPuzzles::Instance()->enablePillarPuzzleEmptyNotes;
}

// The places of its notes on the colour wheel, the lowest first. A river's colours count from C.
std::vector<int> WheelPlaces(std::vector<Note> notes) {
    std::ranges::sort(notes);
    std::vector<int> places;
    for (const Note note : notes) {
        // Notes an octave apart share a place, since only the remainder counts.
        const int fromC = ToInt(note) % SemitonesPerOctave;
        places.push_back(IsRiverPuzzleKind() ? fromC : NoteManager::Instance()->GetVirtualPianoColorIndex(note));
    }
    return places;
}

bool AreDrums() { return InstrumentManager::IsDrumInstrument(GameController::Instance()->currentPuzzleInstrument); }

// "C1" is no drum: where others show letters, it shows its picture.
bool IsNamedDrum(const NoteGroup& noteGroup) {
    return AreDrums() && noteGroup.notes.size() == 1 && SaveManager::Instance()->NoteFaceType() == ENoteFaceType::NoteLetter;
}

int NumberOf(Note note) {
    const NoteManager& notes = *NoteManager::Instance();
    if (!AreDrums()) return notes.GetScaleNoteNumber(note);
    // Drums are numbered from 1 by their index in the base scale, which leaves 0 for the rest.
    return note == Note::Z ? 0 : notes.GetBaseScaleOctaveNoteIndex(note) + 1;
}
}  // namespace

void NoteBaseObject::OnReset() {
    m_NoteBlockLetter.clear();
    m_NoteBlockNumber.clear();
    m_NoteLength = InstrumentManager::Beat;
    m_NoteLengthMultiplier = 1;
    m_NoteOrderId = m_FrontOrder = 0;
    m_IsHiddenNote = false;
}

void NoteBaseObject::SetNoteLength(float multiplier) {
    // The cast drops any fraction of a step.
    m_NoteLength = static_cast<int>(static_cast<float>(SequencerManager::Instance()->gridNoteLengthSteps) * multiplier);
    m_NoteLengthMultiplier = multiplier;
    Vector3 scale = Owner().LocalScale();
    // The multiplier replaces the x scale instead of multiplying it, so repeated calls do not add
    // up. GetNoteBlockWidth follows from it: at 2 the block is twice as wide as its collider's
    // size.
    scale.x = multiplier;
    Owner().SetLocalScale(scale);
    if (look) look->SetLength(multiplier);
}

float NoteBaseObject::GetNoteBlockWidth() const { return Get<BoxCollider>()->size.x * Owner().LocalScale().x; }

float NoteBaseObject::GetNoteBlockHeight() const { return Get<BoxCollider>()->size.y * Owner().LocalScale().y; }

void NoteBaseObject::EnableCollisionBox(bool enable) {
    if (const auto box = Get<BoxCollider>()) box->SetOn(enable);
}

void NoteBaseObject::HideSprites() {
    m_IsHiddenNote = true;
    if (look) look->SetShown(false);
}

void NoteBaseObject::SetSortingOrderInFront(int order) {
    const int addition = order * sortingOrderFrontAddition;
    // Takes back the previous addition while adding the new one, so the group's own order
    // survives. With an addition of 10 for each order, calls with 1 and then 3 add 10 and then 20,
    // and a call with 0 removes all 30.
    Get<SortingGroup>()->order += addition - std::exchange(m_FrontOrder, addition);
}

void NoteBaseObject::ShowCorrectNoteFace(const NoteGroup& noteGroup, Face face) {
    if (m_IsHiddenNote || noteGroup.notes.empty() || !look) return;
    // This also sets the hidden flag, so later calls return at once, even with a real note.
    if (noteGroup.IsRest() && AreRestsHidden()) return HideSprites();
    const bool isPlain = face.isNeutralColor || face.isEmptyNote;
    // A plain face clears the label and signs of an earlier one, as blocks may change their face.
    look->ShowLabel(isPlain ? "" : FaceText(noteGroup));
    // FaceText gives drums no letter, so the picture takes the place of an empty label.
    if (!isPlain && IsNamedDrum(noteGroup)) {
        const std::string& kit = GameController::Instance()->currentPuzzleInstrument;
        look->ShowDrum(kit, InstrumentManager::Instance()->GetNoteGridY(kit, noteGroup.notes.front()));
    }
    look->ShowSigns(isPlain ? std::vector<int>() : WheelPlaces(noteGroup.notes));
}

std::string NoteBaseObject::FaceText(const NoteGroup& noteGroup) const {
    // Groups of two or three notes show the text stored for the whole block; other sizes show
    // their first note alone.
    const bool hasBlockText = noteGroup.notes.size() == 2 || noteGroup.notes.size() == 3;
    // Needs a group that is not empty, which ShowCorrectNoteFace has checked.
    const Note note = noteGroup.notes.front();
    switch (SaveManager::Instance()->NoteFaceType()) {
        case ENoteFaceType::NoteLetter:
            if (AreDrums()) return "";
            return hasBlockText ? m_NoteBlockLetter : NoteManager::GetNoteLetter(note);
        case ENoteFaceType::NoteNumber: return hasBlockText ? m_NoteBlockNumber : std::to_string(NumberOf(note));
        default: return "";
    }
}
