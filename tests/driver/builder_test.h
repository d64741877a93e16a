#pragma once

#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "tests/driver/puzzle_test.h"

// Scales and melodies of the test's own making, in the place of a shipped puzzle.
class BuilderTest : public PuzzleTest {
protected:
    struct ScaleRow {
        std::string type = "missingFromSlots", direction = "ascending", steps = "5", missing = "3", slots = "2 3 5", decoys = "1";
    };
    struct MelodyRow {
        std::string notes, lengths, decoys = "0";
    };

    // Both in C major. In a melody no note stands in place from the start, unless the test says so after EnterMelody.
    void StartScale(const ScaleRow& row, LevelChoice choice = {.isOnPillars = false});
    void EnterMelody(const MelodyRow& row, LevelChoice choice = {.isOnPillars = false});
    void StartMelody(const MelodyRow& row, LevelChoice choice = {.isOnPillars = false});

    static PuzzleBaseController& Puzzle() { return Pupil::Puzzle(); }
    static SnapController& Slot(int index) { return *Puzzle().SongSnapControllers().at(index); }
    static NoteObject& BlockFor(const SnapController& slot);  // a loose one that is right for it
    static std::string Names(const HeardTune& tune);          // "C4 E4-G4"
    static std::string Steps();                               // "C4 (D4) Z": what is missing stands in brackets
};
