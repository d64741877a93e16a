/*
 * Lists the fields of the option tables by name for the reflection layer, gives each difficulty
 * its starting values, and picks the tables that belong to a difficulty. The constructor sets just
 * the values that differ from the defaults in the structs, so a field it doesn't name starts out
 * the same for all three. A new field needs a place in its RECORD line to be known by name; the
 * running counter currentUseCount has none.
 */
#include "game/practice/options/practice_tables.h"

#include "engine/data/reflection.h"

RECORD(SongScale, practiceCompletions, songScale)
RECORD(SongTimeSignature, practiceCompletions, timeSignature)
RECORD(SongScaleKeys, scale, keys, includeAllScaleKeys)
RECORD(IntervalDegree, interval, name, probability, isEvenRandom)
RECORD(PracticeTrackBars, practiceCompletions, trackBars)
RECORD(PracticeNoteLength, practiceCompletions, noteLength, probability)
RECORD(PuzzleSlotFillOption, noteLength, noteBlockCount, probability, useLimit)
RECORD(PlayerProgressSlotFillOptions, practiceRun, slotFillOptions)
RECORD(MelodyPattern, name, timeSignature, enableTimesignature, isLinearPattern, isForcedLowerOctaveProgression,
       isRandomLowerOctaveProgression, forcedPuzzleBarsEasy, bars)
RECORD(PracticeRange, min, max)
RECORD(PracticeDifficulty, songScale, timeSignature, scaleKeys, intervalDegree, scaleNoteAmountMin, scaleNoteAmountMax,
       tracksCount, trackBars, patternTrackBarsCount, noteLength, puzzleSlotFillOptions, playerProgressSlotFillOptions,
       uniqueMelodyTonesPerRun, uniqueIntervalsPerRun, uniqueChordsPerRun, emptyNoteProbability, patternPuzzleBarsMax,
       extraNotesScale, extraNotesMelody, extraNotesIntervalProgression, extraNotesChordProgression, extraNotesInterval,
       extraNotesChord, extraNotesDefault, fixedNotesPercentage, fixedNotesPercentageScale, fixedNotesMinimumNoteSlots,
       fixedNotesAmountMax)

PracticeTables::PracticeTables() {
    // Equal ends turn the later random draw between them into a fixed 40.
    easy.fixedNotesPercentage = easy.fixedNotesPercentageScale = {40, 40};
    easy.fixedNotesMinimumNoteSlots = 6;
    easy.fixedNotesAmountMax = 1;

    medium.patternTrackBarsCount = hard.patternTrackBarsCount = 4;
    medium.patternPuzzleBarsMax = hard.patternPuzzleBarsMax = 2;

    medium.scaleNoteAmountMin = 5;
    medium.uniqueMelodyTonesPerRun = 5;
    medium.emptyNoteProbability = {0, 0.2f};
    medium.extraNotesDefault = 2;
    medium.fixedNotesPercentage = medium.fixedNotesPercentageScale = {20, 20};

    // Equal ends leave 8 as the one possible amount, while Medium spans 5 to the default 13.
    hard.scaleNoteAmountMin = hard.scaleNoteAmountMax = 8;
    hard.uniqueMelodyTonesPerRun = 6;
    hard.emptyNoteProbability = {0.3f, 0.3f};
    hard.extraNotesDefault = 4;
    hard.fixedNotesPercentage = {15, 15};
}

// The reference points into this object and must not outlive it.
const PracticeDifficulty& PracticeTables::TablesOf(ESongDifficulty difficulty) const {
    if (difficulty == ESongDifficulty::Hard) return hard;
    return difficulty == ESongDifficulty::Medium ? medium : easy;
}
