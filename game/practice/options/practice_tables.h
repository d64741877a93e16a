#pragma once

#include <string>
#include <vector>

#include "game/music/theory/note.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"

// The tables of practice, made from content/songs/practice.txt. Where an entry has `practiceCompletions`, it holds from that
// many good runs on. A length code is 4, 8 or 16: a quarter, an eighth or a sixteenth note.

struct SongScale {
    int practiceCompletions = 0;
    std::vector<ScaleType> songScale;
};

struct SongTimeSignature {
    int practiceCompletions = 0;
    std::vector<ETimeSignature> timeSignature;
};

struct SongScaleKeys {
    ScaleType scale = ScaleType::Major;
    std::vector<Note> keys;
    bool includeAllScaleKeys = false;
};

// One entry in each list for an interval: 3 is a third.
struct IntervalDegree {
    std::vector<int> interval;
    std::vector<std::string> name;
    std::vector<float> probability;  // per cent
    bool isEvenRandom = false;
};

struct PracticeTrackBars {
    int practiceCompletions = 0, trackBars = 1;
};

struct PracticeNoteLength {
    int practiceCompletions = 0;
    std::vector<int> noteLength;
    std::vector<float> probability;
};

// How many notes of one length fill a beat.
struct PuzzleSlotFillOption {
    int noteLength = 4;
    std::vector<int> noteBlockCount;
    std::vector<float> probability;
    int useLimit = 0;  // in two bars; 0 for any number
    int currentUseCount = 0;
};

// The beats of the run that follows `practiceRun` − 1 good ones.
struct PlayerProgressSlotFillOptions {
    int practiceRun = 0;
    std::vector<PuzzleSlotFillOption> slotFillOptions;
};

struct MelodyPattern {
    std::string name;
    ETimeSignature timeSignature = ETimeSignature::FourByFour;
    bool enableTimesignature = false;  // it overrules the chosen one
    bool isLinearPattern = true;       // else it begins with any odd bar
    bool isForcedLowerOctaveProgression = false, isRandomLowerOctaveProgression = false;
    int forcedPuzzleBarsEasy = 0;
    std::vector<std::vector<int>> bars;  // a place in the scale for each beat: 1 is the key note
};

struct PracticeRange {
    float min = 0, max = 0;
};

// All that differs between Easy, Medium and Hard.
struct PracticeDifficulty {
    // ---- What can be chosen
    std::vector<SongScale> songScale;
    std::vector<SongTimeSignature> timeSignature;
    std::vector<SongScaleKeys> scaleKeys;
    IntervalDegree intervalDegree;
    int scaleNoteAmountMin = 3, scaleNoteAmountMax = 13;

    // ---- The run
    int tracksCount = 1;
    std::vector<PracticeTrackBars> trackBars;  // of a random run
    int patternTrackBarsCount = 2;             // of a melody pattern
    std::vector<PracticeNoteLength> noteLength;
    std::vector<PuzzleSlotFillOption> puzzleSlotFillOptions;  // one for each length code
    std::vector<PlayerProgressSlotFillOptions> playerProgressSlotFillOptions;
    int uniqueMelodyTonesPerRun = 4;
    std::vector<int> uniqueIntervalsPerRun, uniqueChordsPerRun;
    PracticeRange emptyNoteProbability;

    // ---- Its puzzles
    int patternPuzzleBarsMax = 1;
    int extraNotesScale = 0, extraNotesMelody = 0, extraNotesIntervalProgression = 0, extraNotesChordProgression = 0;
    int extraNotesInterval = 0, extraNotesChord = 0, extraNotesDefault = 0;
    PracticeRange fixedNotesPercentage, fixedNotesPercentageScale;
    int fixedNotesMinimumNoteSlots = 0, fixedNotesAmountMax = 100;
};

struct PracticeTables {
    PracticeDifficulty easy, medium, hard;

    EInstrumentType defaultInstrumentMelody = EInstrumentType::Piano_Upright;
    EInstrumentType defaultInstrumentRhythm = EInstrumentType::Drum_Pop;
    float defaultTempo = 120;
    std::vector<ScaleType> validIntervalScales, validChordScales;  // empty: all
    std::vector<MelodyPattern> melodyPatterns, intervalPatterns, chordPatterns;

    int puzzleOctaveOffsetIntervalBlocks = -1, puzzleOctaveOffsetChordBlocks = -1;
    std::vector<int> easyNoteLengthMaxAmount_Eight;   // the most beats of eighths in a run; each run draws one
    int playerProgressEasyEightSlotFillDecrease = 1;  // the quarters that progress leaves
    int mistakesToProgressMax = 1;                    // of a good run

    PracticeTables();
    const PracticeDifficulty& TablesOf(ESongDifficulty difficulty) const;  // Easy's for what is none of the three
};
