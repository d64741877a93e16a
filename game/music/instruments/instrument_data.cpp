#include "game/music/instruments/instrument_data.h"

#include <algorithm>

#include "engine/data/content.h"
#include "engine/data/log.h"
#include "engine/data/per_run.h"

RECORD(DrumSound, note, sound)
RECORD(InstrumentData, shopItemName, worldType, instrumentCategory, musician, lowestNote, highestNote, rootNotes, rootInterval,
       sound, drums, puzzleDefaultNote, sequencerDefaultNote, enableNoteScales, enableSequencerChords, enableIntervalPuzzles,
       voices, isLooping, enableForcedNoteCut, enableRowNoteCut, enableNoteLengthFadeOut, noteLengthFadeOutDuration, mixerGroup,
       volumePuzzle, volumeSequencer)

namespace {
constexpr size_t Count = static_cast<size_t>(EInstrumentType::Max);

PerRun<std::array<InstrumentData, Count + 1>> known;
}  // namespace

const InstrumentData& InstrumentData::Of(EInstrumentType type) {
    const size_t index = std::min(static_cast<size_t>(type), Count);
    InstrumentData& data = (*known)[index];
    if (index < Count && data.instrumentID.empty()) {
        data.instrumentID = Enum::Name(type);
        Content::ReadInto(data, Join("instruments/", data.instrumentID, ".json"));
    }
    return data;
}

bool InstrumentData::HasNote(Note note) const {
    if (drums.empty()) return note >= lowestNote && note <= highestNote;
    return std::ranges::count(drums, note, &DrumSound::note) > 0;
}

std::vector<Note> InstrumentData::SampledNotes() const {
    std::vector<Note> notes = rootNotes;
    for (const DrumSound& drum : drums) notes.push_back(drum.note);
    return notes;
}

std::string InstrumentData::SampleName(Note note) const { return Join("instruments/", instrumentID, "/", Enum::Name(note)); }
