/*
 * Gathers what is known of each instrument from the content files and answers by name or by type.
 * The first question fills one sorted list; later ones search it and get references into it. A
 * name without a file gets a shared default record, so the answer is always a valid reference.
 */
#include "game/music/instruments/instrument_data.h"

#include <algorithm>

#include "engine/data/content.h"
#include "engine/data/log.h"
#include "engine/data/per_run.h"
#include "game/types/instrument_type.h"

RECORD(DrumSound, note, sound)
RECORD(InstrumentData, shopItemName, worldType, instrumentCategory, musician, lowestNote, highestNote, rootNotes, rootInterval,
       sound, drums, puzzleDefaultNote, sequencerDefaultNote, enableNoteScales, enableSequencerChords, mostPatternBars, voices,
       isLooping, enableForcedNoteCut, enableRowNoteCut, enableNoteLengthFadeOut, noteLengthFadeOutDuration, volumePuzzle,
       volumeSequencer)

namespace {
constexpr std::string_view Folder = "instruments/", Ending = ".json";
constexpr std::string_view Table = "tables/Instrument";  // what instruments.csv says of each

std::vector<InstrumentData> ReadAll() {
    std::vector<InstrumentData> all;
    for (const std::string& path : Content::List(Folder, Ending)) {
        InstrumentData& data = all.emplace_back();
        // Of `instruments/Piano.json`, 22 characters, the 12 of the folder and the 5 of the ending
        // go, which leaves `Piano`.
        data.instrumentID = path.substr(Folder.size(), path.size() - Folder.size() - Ending.size());
        data.mixerGroup = MixerGroup::Named(data.instrumentID);
        // The table's row goes in first and the instrument's own file is read over it.
        if (const Json row = Content::Value(Table)[data.instrumentID]) {
            Reading reading(Table, Reading::EKind::Content);
            Codec<InstrumentData>::Read(data, row, reading);
        }
        Content::ReadInto(data, path);
    }
    // Names that the enum lacks parse to Max and so end up last, where the stable sort keeps them
    // in the order of the listing.
    std::ranges::stable_sort(all, {}, [](const InstrumentData& data) { return Enum::Parse<EInstrumentType>(data.instrumentID); });
    return all;
}

PerRun<std::vector<InstrumentData>> known;
PerRun<InstrumentData> unknown;
}  // namespace

const std::vector<InstrumentData>& InstrumentData::All() {
    // Instrument keeps a pointer into this list, so it must not grow or be sorted again once it is
    // filled.
    if (known->empty()) *known = ReadAll();
    return *known;
}

const InstrumentData& InstrumentData::Of(std::string_view instrumentName) {
    const auto found = std::ranges::find(All(), instrumentName, &InstrumentData::instrumentID);
    return found == All().end() ? *unknown : *found;
}

const InstrumentData& InstrumentData::Of(EInstrumentType type) { return Of(Enum::Name(type)); }

bool InstrumentData::HasNote(Note note) const {
    // With drums the range counts for nothing: a note between two drums is not supported.
    if (drums.empty()) return note >= lowestNote && note <= highestNote;
    return std::ranges::count(drums, note, &DrumSound::note) > 0;
}

std::vector<Note> InstrumentData::SampledNotes() const {
    std::vector<Note> notes = rootNotes;
    for (const DrumSound& drum : drums) notes.push_back(drum.note);
    return notes;
}

std::string InstrumentData::SampleName(Note note) const { return Join("instruments/", instrumentID, "/", Enum::Name(note)); }
