#pragma once

#include <string>
#include <vector>

#include "game/music/theory/note.h"
#include "game/types/music_types.h"

// A song's settings.
struct SequencerMainData {
    int songLengthBars = 0;
    int activeTracks = 0;
    float tempo = 0;  // beats a minute
    bool metronome = false;
    ETimeSignature timeSignature = ETimeSignature::FourByFour;
    NoteScale scale = NoteScale::Major_C;  // how old songs name the next two; MaxCount once it is converted
    ScaleType scaleType = ScaleType::Major;
    Note scaleKey = Note::C1;  // in the first octave

    void RefreshScale();  // converts an old song
    void SetScale(NoteScale noteScale);
    void SetScale(ScaleType type, Note key);

    bool operator==(const SequencerMainData&) const = default;
};

// Where a note stands on a track's grid.
struct GridNote {
    int gridX = 0;   // the step at which it starts
    int gridY = 0;   // its row: a place among the notes that the instrument has in the song's scale
    int length = 0;  // steps

    bool operator==(const GridNote&) const = default;
};

class SequencerTrackData {
public:
    std::string instrumentName;
    int trackNumber = 0;  // from 1
    float trackVolume = 0;
    std::vector<int> noteGridX, noteGridY, noteLengthSteps;  // equally long: one entry in each for a note

    SequencerTrackData() = default;
    SequencerTrackData(std::string instrument, int number, float volume)
        : instrumentName(std::move(instrument)), trackNumber(number), trackVolume(volume) {}

    std::vector<GridNote> Notes() const;  // as many as the shortest list has
    void SetNotes(const std::vector<GridNote>& notes);
    void AddNote(GridNote note);

    // Up to the end of the note that starts last.
    void UpdateTrackLengthBars(ETimeSignature timeSignature);
    int GetTrackLengthBars() const { return m_TrackLengthBars; }

    bool operator==(const SequencerTrackData&) const = default;

private:
    int m_TrackLengthBars = 0;
};

// What becomes of tracks whose instrument this build doesn't know, and of notes outside a track's grid. To keep them the song
// gets as long as its notes need.
enum class EUnplayable { Drop, Keep };

// A whole song, as every store of songs holds it once its two texts are read.
struct SequencerSong {
    SequencerMainData songMainData;
    std::vector<SequencerTrackData> songTracksData;

    // A song may come from anybody: this brings its settings into their ranges and drops the tracks and notes that can't
    // be played or stand twice, with a warning for each. Where an unknown track goes, the others are numbered anew.
    void KeepWhatIsSound(EUnplayable unplayable = EUnplayable::Drop);
    void NumberTracksAnew();                           // from 1 without a gap, and all active
    std::vector<std::string> InstrumentNames() const;  // one for each track

    bool operator==(const SequencerSong&) const = default;
};

inline constexpr int SongTrackSlots = 20;
inline constexpr int LongestNoteSteps = 255;

// 0 for MaxCount.
constexpr int BeatsPerBar(ETimeSignature timeSignature) {
    if (timeSignature == ETimeSignature::FourByFour) return 4;
    return timeSignature == ETimeSignature::ThreeByFour ? 3 : 0;
}
