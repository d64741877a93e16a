/*
 * Plans the way between two scales once, in the constructor, as a chain of steps, and then applies
 * it to any number of tracks. GoTo adds a step from where the chain stands, so each starts in the
 * scale in which the one before ended. Apply sends a track's notes through them in order; a note
 * that one step drops is gone for the later ones.
 */
#include "game/music/song/transposition.h"

#include "game/music/instruments/instrument_data.h"
#include "game/music/theory/note_manager.h"

namespace {

ScaleType RelativeOf(ScaleType type) {
    using enum ScaleType;
    switch (type) {
        case Major: return Minor;
        case Minor: return Major;
        case Major_Pentatonic: return Minor_Pentatonic;
        case Minor_Pentatonic: return Major_Pentatonic;
        default: return type;
    }
}

bool AreMajorAndMinor(ScaleType one, ScaleType other) {
    const NoteManager& notes = *NoteManager::Instance();
    return (notes.IsMajorScaleType(one) && notes.IsMinorScaleType(other)) ||
           (notes.IsMinorScaleType(one) && notes.IsMajorScaleType(other));
}

// The place of the instrument's row 0 in a scale.
int BottomOf(const Scale& scale, const InstrumentData& instrument) {
    // If the instrument has none of the notes, this gives the size of the scale.
    const auto lowest = std::ranges::find_if(scale.notes, [&](Note note) { return instrument.HasNote(note); });
    return static_cast<int>(lowest - scale.notes.begin());
}

// Rows are counted in the node's own scales, which on the way are neither the song's old nor its new one.
void ApplyStep(const TransposePathNode& node, const InstrumentData& instrument, std::vector<GridNote>& notes) {
    const auto& [start, end, direction] = node;
    const int startBottom = BottomOf(start, instrument), endBottom = BottomOf(end, instrument);
    // Lines the two keys up: if the key is at place 0 in start and at 2 in end, a note at place 5
    // goes to 7.
    const int shift = end.IndexOf(end.key) - start.IndexOf(start.key);
    const auto moved = [&](int place) {
        if (direction == ETransposeDirection::Horizontal) return end.At(place + shift);
        return instrument.HasNote(start.At(place)) ? start.At(place) : Note::Z;
    };
    // A pitch that end lacks gives -1, and as endBottom is at least 0 the row is negative whatever
    // the instrument, so the note is erased below.
    for (GridNote& note : notes) note.gridY = end.Find(moved(startBottom + note.gridY)).value_or(-1) - endBottom;
    std::erase_if(notes, [](const GridNote& note) { return note.gridY < 0; });
}

}  // namespace

Transposition::Transposition(ScaleType fromType, Note fromKey, ScaleType toType, Note toKey)
    : m_Reached(NoteManager::Instance()->MakeScale(fromType, fromKey)) {
    using enum ETransposeDirection;
    const NoteManager& notes = *NoteManager::Instance();
    GoTo(fromType, toKey, Horizontal);
    if (fromType == toType) return;

    const bool wasChromatic = fromType == ScaleType::Chromatic;
    if (wasChromatic) GoTo(notes.GetPreChromaticScaleType(), toKey, Vertical);
    if (AreMajorAndMinor(m_Reached.type, toType)) {
        // From Major_Pentatonic to Minor it goes up to Major first, then across to Minor. From
        // Major to Minor_Pentatonic it goes across to Minor, and the last GoTo drops to the
        // pentatonic.
        const bool grows = !wasChromatic && m_Reached.octaveSize < notes.CalculateScaleOctaveSize(toType);
        if (grows) GoTo(RelativeOf(toType), toKey, Vertical);
        GoTo(RelativeOf(m_Reached.type), toKey, Horizontal);
    }
    GoTo(toType, toKey, Vertical);
}

void Transposition::Apply(SequencerTrackData& track) const {
    const InstrumentData& instrument = InstrumentData::Of(track.instrumentName);
    const bool isUnknown = instrument.instrumentID.empty();
    if (isUnknown || instrument.instrumentCategory == EInstrumentCategory::Drums || !instrument.enableNoteScales) return;
    std::vector<GridNote> notes = track.Notes();
    for (const TransposePathNode& node : m_Path) ApplyStep(node, instrument, notes);
    track.SetNotes(notes);
}

void Transposition::GoTo(ScaleType type, Note key, ETransposeDirection direction) {
    // Lets the constructor ask for a scale that is already reached without adding an empty step.
    if (type == m_Reached.type && key == m_Reached.key) return;
    const Scale next = NoteManager::Instance()->MakeScale(type, key);
    m_Path.push_back({std::exchange(m_Reached, next), next, direction});
}
