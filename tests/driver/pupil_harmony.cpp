// The pupil's way with intervals and chords.
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "tests/driver/pupil.h"

namespace {

void PlaceInterval(Pupil& pupil) {
    // Two taps of seven ring one bell alone; of a unison both sound as one.
    HeardSound heard;
    // Stops at the first hearing that has two notes. After three with a single note it takes that
    // one for both.
    for (int taps = 0; taps < 3 && heard.notes.size() < 2; ++taps) heard = pupil.ListenToCreature().at(0);
    // HeardSince sorts the notes of a sound upwards, so the last is the upper one: of 60 and 64,
    // 64 goes into the slot.
    pupil.FillSlots(std::array{Pupil::Puzzle().SongSnapControllers().at(0).Get()}, std::array{HeardSound{{heard.notes.back()}}});
}

void PlaceChord(Pupil& pupil) {
    const SnakebroController& snake = *SnakebroController::Instance();
    pupil.Await("the blocks of the wrong chord", [&] { return !snake.IsActiveWrongAnswer(); });
    const std::vector<int> chord = pupil.ListenToCreature().at(0).notes;
    // Notes and snaps are paired by index below, the lowest note with the first snap, so their
    // counts must agree.
    if (chord.size() != snake.snaps.size()) Pupil::GiveUp(Join("it heard a chord of ", chord.size(), " notes"));

    std::vector<SnapController*> slots;
    HeardTune sounds;
    for (size_t index = 0; index < chord.size(); ++index) {
        const Object* block = snake.snaps[index]->currentlySnapped;
        // A fixed block already gives its note, so neither its snap nor its note goes into the
        // lists, which stay parallel.
        if (block && block->Get<NoteObject>()->IsFixed()) continue;
        slots.push_back(snake.snaps[index]);
        sounds.push_back({{chord[index]}});
    }
    pupil.FillSlots(slots, sounds);
}

const PupilWayRow intervals({ELevelType::Interval, PlaceInterval}), chords({ELevelType::Chord, PlaceChord});

}  // namespace
