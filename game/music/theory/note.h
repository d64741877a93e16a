#pragma once

#include <string>
#include <vector>

// A pitch, in semitones from C1. Z is a rest, an empty slot, and what a search answers that finds nothing.
// clang-format off
enum class Note {
    Z = -1,
    C1, C1_Sharp, D1, D1_Sharp, E1, F1, F1_Sharp, G1, G1_Sharp, A1, A1_Sharp, B1,
    C2, C2_Sharp, D2, D2_Sharp, E2, F2, F2_Sharp, G2, G2_Sharp, A2, A2_Sharp, B2,
    C3, C3_Sharp, D3, D3_Sharp, E3, F3, F3_Sharp, G3, G3_Sharp, A3, A3_Sharp, B3,
    C4, C4_Sharp, D4, D4_Sharp, E4, F4, F4_Sharp, G4, G4_Sharp, A4, A4_Sharp, B4,
    C5, C5_Sharp, D5, D5_Sharp, E5, F5, F5_Sharp, G5, G5_Sharp, A5, A5_Sharp, B5,
    C6, C6_Sharp, D6, D6_Sharp, E6, F6, F6_Sharp, G6, G6_Sharp, A6, A6_Sharp, B6,
    C7, C7_Sharp, D7, D7_Sharp, E7, F7, F7_Sharp, G7, G7_Sharp, A7, A7_Sharp, B7,
    C8, MaxValue,
};
// clang-format on

inline constexpr int SemitonesPerOctave = 12;

constexpr int ToInt(Note note) { return static_cast<int>(note); }
constexpr Note operator+(Note note, int semitones) { return static_cast<Note>(ToInt(note) + semitones); }
constexpr Note operator-(Note note, int semitones) { return note + -semitones; }
constexpr int operator-(Note upper, Note lower) { return ToInt(upper) - ToInt(lower); }
constexpr bool IsPitch(Note note) { return note >= Note::C1 && note <= Note::C8; }

// One step of a melody: a note or a rest, the two notes of an interval, or the three of a chord.
struct NoteGroup {
    std::vector<Note> notes;
    std::string stamp = {};  // for names of objects only: its spelling depends on who made the group, so never parse it

    Note First() const { return notes.empty() ? Note::Z : notes.front(); }
    bool IsRest() const { return First() == Note::Z; }
    bool operator==(const NoteGroup& other) const { return notes == other.notes; }
};
