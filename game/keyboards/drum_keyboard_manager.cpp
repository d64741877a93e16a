/*
 * Makes one pad for each sound of the current kit, with its colours, template and picture, and
 * maps MIDI notes to pads. The count and the pictures both follow from InstrumentName(), so they
 * belong to the same kit.
 */
#include "game/keyboards/drum_keyboard_manager.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "game/keyboards/key_look.h"
#include "game/keyboards/key_pictures.h"
#include "game/keyboards/midi_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"

COMPONENT(DrumKeyboardManager, VirtualInstrumentManager)

std::vector<VirtualInstrumentKey> DrumKeyboardManager::CreateKeys() {
    const NoteManager& notes = *NoteManager::Instance();
    // Pads beyond the end of this table begin again at its start: with 7 entries, pad 8 takes
    // entry 1.
    const std::vector<int>& spread = notes.virtualDrumKeyboardColorIndex;
    keysOnScreenCount = InstrumentManager::Instance()->GetNoteCount(InstrumentName());
    std::vector<VirtualInstrumentKey> pads;
    for (int index = 0; index < keysOnScreenCount; ++index) {
        VirtualInstrumentKey& key = pads.emplace_back(VirtualInstrumentKey::White(index));
        // Drums have no scale; without this KeyLook would paint the pads in its disabled colour.
        key.isScaleNote = true;
        // Over a river the NoteManager spreads them over the wheel itself.
        key.colorIndex = IsRiverPuzzleKind() ? index % std::ssize(spread) : spread.at(index % spread.size());
        key.colorEffectNeutral = notes.GetVirtualPianoLightColor(key.colorIndex);
        key.colorEffectSelected = notes.GetVirtualPianoDefaultColor(key.colorIndex);
    }
    return pads;
}

const Template& DrumKeyboardManager::LookOf(const VirtualInstrumentKey&) const { return *Pictures().pad; }

void DrumKeyboardManager::Decorate(const VirtualInstrumentKey& key, int index) {
    const auto& kits = Pictures().kits;
    const auto kit = kits.find(InstrumentName());
    // A kit may be unknown or have fewer pictures than pads; such pads have their picture switched
    // off.
    const bool hasPicture = kit != kits.end() && index < std::ssize(kit->second);
    key.look->picture->SetOn(hasPicture);
    if (hasPicture) key.look->picture->SetSprite(kit->second[index]);
}

Note DrumKeyboardManager::KeyOfMidiNote(Note note) const {
    // The convention's note stands for C1, whatever its octave: a key two notes above it gives C1
    // + 2.
    return Note::C1 + (note - MidiManager::Instance()->CommonCoventionNote());
}
