#pragma once

#include <algorithm>
#include <array>

#include "game/music/theory/note.h"
#include "game/types/instrument_type.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

// As they are listed on every screen.
inline constexpr std::array PracticeThemes{ELevelType::Stairs, ELevelType::Melody, ELevelType::Interval, ELevelType::Chord,
                                           ELevelType::RiverMelody};

// Its place in that list; what is no theme stands behind the last.
constexpr int PlaceOfTheme(ELevelType theme) {
    return static_cast<int>(std::ranges::find(PracticeThemes, theme) - PracticeThemes.begin());
}

// What each step of a scale run holds.
enum class EScaleNoteType { SingleNote, Interval_3, Interval_5, Chord_Triad, MaxCount };

inline constexpr int RandomChoice = -1;  // in place of the index of a pattern or of an interval degree

// The options of a run that somebody else has set: a teacher, or the daily challenge.
struct PracticePreset {
    ELevelType theme = ELevelType::Stairs;
    ESongDifficulty difficulty = ESongDifficulty::Easy;
    EInstrumentType instrument = EInstrumentType::Piano_Upright;
    ScaleType scaleType = ScaleType::Major;
    Note scaleKey = Note::C1;
    ETimeSignature timeSignature = ETimeSignature::FourByFour;
    float tempo = 120;
    int scaleNoteAmount = 0;
    EScaleNoteType scaleNoteType = EScaleNoteType::SingleNote;
    int patternIndex = RandomChoice;  // among those of its theme
    int intervalDegreeIndex = RandomChoice;
};
