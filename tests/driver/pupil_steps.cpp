// The pupil's way with scales and melodies, in slots and on pillars.
#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "tests/driver/pupil.h"

namespace {
// The fourth slide in vain ends the attempt.
constexpr int MostSlides = 4;

// Nobody plays it, but every child knows it.
HeardTune KnownScale() {
    // Takes the first note of each solution group, as the instrument plays it. Length and time
    // keep their defaults.
    const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
    HeardTune scale;
    for (const NoteGroup& step : Pupil::Puzzle().SolutionNotes()) {
        scale.push_back({{ToInt(InstrumentManager::Instance()->GetOctaveFixedNote(instrument, step.notes.at(0)))}});
    }
    return scale;
}

// Where there is neither, the step's block stands fixed.
struct OpenStep {
    SnapController* slot;
    PuzzleNotePillarController* pillar;
};

std::vector<OpenStep> SoundingSteps() {
    std::vector<OpenStep> steps;
    for (const Ref<Object>& step : Pupil::Puzzle().SongNoteStepObjects()) {
        const NoteObject* block = step->Get<NoteObject>();
        // Such a step adds no sound to the tune, and counting it would shift every later pair in
        // PlaceSteps.
        if (block && block->GetNote() == Note::Z) continue;
        steps.push_back({step->Get<SnapController>(), block ? block->PillarController() : nullptr});
    }
    return steps;
}

// From height to height, until it sounds right. False where it never did.
bool Slide(Pupil& pupil, PuzzleNotePillarController& pillar, const HeardSound& wanted) {
    pupil.BringIntoView(pillar.Owner().Position().XY());
    // Set before the hold, so the sound of the touch itself counts and a pillar that is already
    // right needn't move.
    const size_t mark = Pupil::SoundMark();
    const auto soundsRight = [&] {
        const HeardTune heard = Pupil::HeardSince(mark);
        // Only the latest sound matters, as the earlier ones belong to heights already left.
        return !heard.empty() && heard.back() == wanted;
    };
    const Vector2 grip = pupil.Hold(pillar.CurrentlySelectedNote()->Owner());
    const float start = pillar.Owner().Position().y;
    for (const float height : pillar.Heights()) {
        if (soundsRight()) break;
        // Keeps the distance between finger and pillar: gripped at 2.2 with the pillar at 2.0, a
        // height of 3.5 takes the finger to 3.7.
        pupil.Lead({grip.x, grip.y + height - start});
        pupil.Frames(3);
    }
    // The loop ends after the last height without checking it, so it is checked here, before the
    // finger lifts.
    const bool isFound = soundsRight();
    pupil.LetGo();
    return isFound;
}

// Pairs each sounding step with the sound of the same index. Pillars are set at once, one after
// the other, while slots are gathered and filled together at the end.
void PlaceSteps(Pupil& pupil) {
    const std::vector<OpenStep> steps = SoundingSteps();
    const HeardTune tune = Pupil::DoesCreaturePlay() ? pupil.ListenToCreature() : KnownScale();
    if (tune.size() != steps.size()) Pupil::GiveUp(Join("it heard ", tune.size(), " notes for ", steps.size(), " steps"));

    std::vector<SnapController*> slots;
    HeardTune sounds;
    for (size_t index = 0; index < steps.size(); ++index) {
        const auto [slot, pillar] = steps[index];
        // The slide is part of the condition, so the loop ends with the first that succeeds. A
        // missing or disabled pillar is passed over.
        for (int tries = 1; pillar && !pillar->IsPillarMovementDisabled() && !Slide(pupil, *pillar, tune[index]); ++tries) {
            if (tries == MostSlides) Pupil::GiveUp(Join(pillar->Owner().Name(), " sounds right at no height"));
        }
        // A pillar or a fixed block has no slot, so there is nothing to carry for it.
        if (!slot) continue;
        slots.push_back(slot);
        sounds.push_back(tune[index]);
    }
    pupil.FillSlots(slots, sounds);
}

const PupilWayRow scales({ELevelType::Stairs, PlaceSteps}), melodies({ELevelType::Melody, PlaceSteps});
}  // namespace
