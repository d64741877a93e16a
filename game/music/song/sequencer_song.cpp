/*
 * Mends song data before it is used, and converts a track's notes between three parallel lists and
 * GridNote values. KeepWhatIsSound mends the settings first, because the size of the grid and the
 * scale come from them. It then either drops the tracks and notes that don't fit, or, with
 * EUnplayable::Keep, lengthens the song towards its last note. Faults are mostly logged and
 * repaired one by one, so a damaged song still loads with what is left.
 */
#include "game/music/song/sequencer_song.h"

#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_data.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"

namespace {

// NaN fails both comparisons and ends up as the least value.
template <class T>
void Limit(T& value, T least, T most, std::string_view key) {
    if (value >= least && value <= most) return;
    Log::Warning("song: ", key, " is out of range");
    value = value > most ? most : least;
}

template <class E>
void ResetUnknown(E& value, E end, E fallback, std::string_view key) {
    if (value >= E() && value < end) return;
    Log::Warning("song: ", key, " is unknown");
    value = fallback;
}

void MendSettings(SequencerMainData& settings) {
    const Tuner& tuner = *Tuner::Instance();
    Limit(settings.songLengthBars, 1, SequencerManager::Instance()->maxSongLength, "songLengthBars");
    Limit(settings.activeTracks, 0, SongTrackSlots, "activeTracks");
    Limit(settings.tempo, tuner.sequencerTempoMin, tuner.sequencerTempoMax, "tempo");
    ResetUnknown(settings.timeSignature, ETimeSignature::MaxCount, ETimeSignature::FourByFour, "timeSignature");
    // MaxCount is valid here, as it says that type and key are given separately, but ResetUnknown
    // would report it as unknown.
    if (settings.scale != NoteScale::MaxCount) ResetUnknown(settings.scale, NoteScale::MaxCount, NoteScale::MaxCount, "scale");
    // Has to stand between the checks: it needs a valid scale, and it overwrites the type and key
    // that are checked next.
    settings.RefreshScale();
    ResetUnknown(settings.scaleType, ScaleType::MaxCount, ScaleType::Major, "scaleType");
    ResetUnknown(settings.scaleKey, Note::C2, Note::C1, "scaleKey");
}

bool IsPlayable(const SequencerTrackData& track) {
    // Special are the jokers, which belong to puzzles, and whatever has no file.
    const bool isKnown = InstrumentManager::GetInstrumentCategory(track.instrumentName) != EInstrumentCategory::Special;
    if (!isKnown) Log::Warning("song: dropped a track whose instrumentName is unknown");
    if (track.trackNumber > SongTrackSlots) Log::Warning("song: dropped a track whose trackNumber is out of range");
    // Numbers below 1 pass, since KeepOneTrackOfANumber raises them to 1.
    return isKnown && track.trackNumber <= SongTrackSlots;
}

// Of tracks with one number the last holds. Previews and puzzles go through the list as it is.
void KeepOneTrackOfANumber(std::vector<SequencerTrackData>& tracks) {
    std::vector<SequencerTrackData> kept;
    for (SequencerTrackData& track : tracks) {
        // Limited before the comparison, so that a track numbered 0 becomes 1 and clashes with the
        // real track 1.
        Limit(track.trackNumber, 1, SongTrackSlots, "trackNumber");
        // The later track takes the number but goes to the end: 1, 2, 1 leaves 2 and then the
        // second 1.
        std::erase_if(kept, [&](const SequencerTrackData& earlier) { return earlier.trackNumber == track.trackNumber; });
        kept.push_back(std::move(track));
    }
    if (kept.size() < tracks.size()) Log::Warning("song: dropped ", tracks.size() - kept.size(), " tracks that stand twice");
    tracks = std::move(kept);
}

// From the instrument's file, since neither need it be loaded nor the song's scale be the current one.
int RowCount(std::string_view instrumentName, const Scale& scale) {
    const InstrumentData& data = InstrumentData::Of(instrumentName);
    // An instrument that doesn't follow scales has its rows from the base scale, whatever the
    // song's scale is.
    const std::vector<Note>& notes = data.enableNoteScales ? scale.notes : NoteManager::Instance()->BaseScaleNotes();
    return static_cast<int>(std::ranges::count_if(notes, [&](Note note) { return data.HasNote(note); }));
}

void MendTrack(SequencerTrackData& track, int columns, int rows) {
    Limit(track.trackVolume, 0.f, 1.f, "trackVolume");
    std::vector<GridNote> notes = track.Notes();
    // Notes() stops at the shortest list, so the longest tells how many entries have no partner:
    // sizes 10, 10 and 8 lose 2.
    const size_t listed = std::max({track.noteGridX.size(), track.noteGridY.size(), track.noteLengthSteps.size()});
    if (listed > notes.size()) Log::Warning("song: dropped ", listed - notes.size(), " incomplete notes of a track");

    const size_t outside = std::erase_if(notes, [&](const GridNote& note) {
        return note.gridX < 0 || note.gridX >= columns || note.gridY < 0 || note.gridY >= rows || note.length < 0;
    });
    if (outside > 0) Log::Warning("song: dropped ", outside, " notes outside the grid of a track");

    // One flag for each cell. The notes outside must be gone by now, or the index below would
    // leave the vector.
    std::vector<bool> isTaken(static_cast<size_t>(columns) * rows);
    const size_t doubles = std::erase_if(notes, [&](const GridNote& note) {
        // The cell is a proxy into the vector, so setting it marks the grid itself. With 10 rows,
        // column 3 and row 4 give index 34.
        auto cell = isTaken[note.gridX * rows + note.gridY];
        const bool isDouble = cell;
        cell = true;
        return isDouble;
    });
    if (doubles > 0) Log::Warning("song: dropped ", doubles, " notes that stand twice in a track");
    // Still counts from the first size, so a loss in any of the three checks above has the lists
    // written anew.
    if (listed > notes.size()) track.SetNotes(notes);
    // Too long a note is shortened, not dropped; this comes after SetNotes, which would restore
    // the old lengths.
    for (int& length : track.noteLengthSteps) length = std::min(length, LongestNoteSteps);
}

void KeepAllNotes(SequencerSong& song) {
    constexpr int MostRows = 128;
    const SequencerManager& model = *SequencerManager::Instance();
    std::erase_if(song.songTracksData, [](const SequencerTrackData& track) { return track.trackNumber > SongTrackSlots; });
    KeepOneTrackOfANumber(song.songTracksData);
    int lastColumn = 0;
    for (SequencerTrackData& track : song.songTracksData) {
        // Measured against the widest grid a track can have, not the song's present length, so
        // that notes beyond its end survive to lengthen it.
        MendTrack(track, model.GetMaximumTrackGridXCount(), MostRows);
        for (const int column : track.noteGridX) lastColumn = std::max(lastColumn, column);
    }
    int& bars = song.songMainData.songLengthBars;
    // Columns count from 0, so a song of 64 slots ends at column 63. With 16 slots in a bar, a
    // last column of 70 makes 4 bars too short, and the next offered length, say 8, gives 128.
    while (bars < model.maxSongLength && lastColumn >= model.GetTotalGridSlots(song.songMainData.timeSignature, bars)) {
        const auto longer = std::ranges::find_if(model.settingsOptionSongLength, [&](int option) { return option > bars; });
        // Past the longest length on offer it grows bar by bar, up to maxSongLength.
        bars = longer == model.settingsOptionSongLength.end() ? bars + 1 : *longer;
    }
}

}  // namespace

void SequencerMainData::RefreshScale() {
    if (scale != NoteScale::MaxCount) SetScale(scale);
}

void SequencerMainData::SetScale(NoteScale noteScale) {
    SetScale(NoteManager::GetScaleType(noteScale), NoteManager::GetScaleKey(noteScale));
}

void SequencerMainData::SetScale(ScaleType type, Note key) {
    // Cleared so that a later RefreshScale can't put the combined scale back over this type and
    // key.
    scale = NoteScale::MaxCount;
    scaleType = type;
    scaleKey = key;
}

std::vector<GridNote> SequencerTrackData::Notes() const {
    // The lists may differ in size in damaged data; the shortest keeps each index below within all
    // three.
    std::vector<GridNote> notes(std::min({noteGridX.size(), noteGridY.size(), noteLengthSteps.size()}));
    for (size_t index = 0; index < notes.size(); ++index) {
        notes[index] = {noteGridX[index], noteGridY[index], noteLengthSteps[index]};
    }
    return notes;
}

void SequencerTrackData::SetNotes(const std::vector<GridNote>& notes) {
    noteGridX.clear();
    noteGridY.clear();
    noteLengthSteps.clear();
    for (const GridNote& note : notes) AddNote(note);
}

void SequencerTrackData::AddNote(GridNote note) {
    noteGridX.push_back(note.gridX);
    noteGridY.push_back(note.gridY);
    noteLengthSteps.push_back(note.length);
}

void SequencerTrackData::UpdateTrackLengthBars(ETimeSignature timeSignature) {
    const std::vector<GridNote> notes = Notes();
    const GridNote last = notes.empty() ? GridNote() : std::ranges::max(notes, {}, &GridNote::gridX);
    const double stepsPerBar = InstrumentManager::Beat * (timeSignature == ETimeSignature::ThreeByFour ? 3 : 4);
    // Measured at the end of the note that starts last, with a begun bar counted whole: column 12
    // and length 6 in bars of 16 steps give 18 / 16, so 2. Adding as double keeps huge values from
    // overflowing.
    m_TrackLengthBars = static_cast<int>(std::ceil((double(last.gridX) + last.length) / stepsPerBar));
}

void SequencerSong::NumberTracksAnew() {
    // Sorted first so that the order of the numbers survives: 5, 2, 3 become 3, 1, 2. Tracks with
    // equal numbers stay in list order.
    std::ranges::stable_sort(songTracksData, {}, &SequencerTrackData::trackNumber);
    songMainData.activeTracks = 0;
    for (SequencerTrackData& track : songTracksData) track.trackNumber = ++songMainData.activeTracks;
}

std::vector<std::string> SequencerSong::InstrumentNames() const {
    std::vector<std::string> names;
    for (const SequencerTrackData& track : songTracksData) names.push_back(track.instrumentName);
    return names;
}

void SequencerSong::KeepWhatIsSound(EUnplayable unplayable) {
    MendSettings(songMainData);
    // This way skips the check of instruments and the song's own row count, so tracks with an
    // unknown instrument stay.
    if (unplayable == EUnplayable::Keep) return KeepAllNotes(*this);
    const bool hasLostTracks = std::erase_if(songTracksData, std::not_fn(IsPlayable)) > 0;
    KeepOneTrackOfANumber(songTracksData);
    // The composer looks for the tracks 1 to activeTracks, so no gap may stay.
    if (hasLostTracks) NumberTracksAnew();
    const Scale scale = NoteManager::Instance()->MakeScale(songMainData.scaleType, songMainData.scaleKey);
    const int columns = SequencerManager::Instance()->GetTotalGridSlots(songMainData.timeSignature, songMainData.songLengthBars);
    // Rows differ by instrument, so each track is held to its own count, while the columns are the
    // same for the whole song.
    for (SequencerTrackData& track : songTracksData) MendTrack(track, columns, RowCount(track.instrumentName, scale));
}
