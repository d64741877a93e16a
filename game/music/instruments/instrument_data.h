#pragma once

#include <string>
#include <vector>

#include "engine/sound/mixer_group.h"
#include "game/music/theory/note.h"
#include "game/types/music_types.h"

enum class EInstrumentType;

// How a sample is made: read by tools/instruments alone.
struct SampleRecipe {
    void ReadFrom(Json, Reading&) {}
};

struct DrumSound {
    Note note = Note::C1;
    SampleRecipe sound;
};

// A file of content/instruments/; the README there explains its fields.
struct InstrumentData {
    std::string instrumentID;  // the file's name
    std::string shopItemName;
    EWorldType worldType = EWorldType::Natural;
    EInstrumentCategory instrumentCategory = EInstrumentCategory::Special;
    ENpcInstrument musician = ENpcInstrument::Marimba;

    Note lowestNote = Note::C1, highestNote = Note::C8;
    std::vector<Note> rootNotes;  // they have a sample, and play their neighbours with it
    int rootInterval = 1;         // semitones that a note may lie from its root
    SampleRecipe sound;
    std::vector<DrumSound> drums;  // in place of range and roots: only these notes, each with its own sample

    Note puzzleDefaultNote = Note::C1, sequencerDefaultNote = Note::C1;
    bool enableNoteScales = true;       // false: its rows are white notes, whatever the key
    bool enableSequencerChords = true;  // several notes at once, in the composer and in practice
    int mostPatternBars = 5;            // of a practice pattern that a run on it uses

    int voices = 0;  // for each sample; 0: as many as the Tuner says
    bool isLooping = false;
    bool enableForcedNoteCut = false;  // a note ends the others of its track
    bool enableRowNoteCut = false;     // or only those of its own sample
    bool enableNoteLengthFadeOut = false;
    float noteLengthFadeOutDuration = 0.3f;  // seconds for each beat of the note's length

    MixerGroup mixerGroup;
    float volumePuzzle = 0, volumeSequencer = 0;  // decibels at which the group rests in puzzles, and elsewhere

    // Read at the first call, so also before the instruments are loaded.
    static const std::vector<InstrumentData>& All();  // those that the code names in their order, then the others by name
    static const InstrumentData& Of(std::string_view instrumentName);  // without such a file the defaults, and no id
    static const InstrumentData& Of(EInstrumentType type);

    bool HasNote(Note note) const;
    std::vector<Note> SampledNotes() const;
    std::string SampleName(Note note) const;
};
