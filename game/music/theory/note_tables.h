#pragma once

#include <string>
#include <vector>

#include "game/types/music_types.h"

// The rows of NoteManager's tables.

struct ScaleFormula {
    std::string name;
    ScaleType scale = ScaleType::Major;
    std::vector<int> formula;  // semitones from each note to the next, from the key once round the octave
};

// Both lists by degree, the key first.
struct ScaleRowValues {
    ScaleType scale = ScaleType::Major;
    std::vector<int> targetIndex;  // the place on the colour wheel, from 1
    std::vector<int> noteRowNumbers;
};

struct ChordNameExtensionScale {
    ScaleType scaleType = ScaleType::Major;
    std::vector<ChordNameExtension> extensions;  // by degree
};

struct ChordBlockLetterExtension {
    ChordNameExtension extensionType = ChordNameExtension::major;
    std::string extrablockLetter;
};

struct ChordBlockNumbers {
    ScaleType scaleType = ScaleType::Major;
    std::vector<std::string> chordBlockNumber;  // by degree
};
