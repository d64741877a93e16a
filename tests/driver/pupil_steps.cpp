// The pupil's way with scales and melodies, in slots and on pillars.
#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "tests/driver/pupil.h"

namespace {
// Nobody plays it, but every child knows it.
HeardTune KnownScale() {
    const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
    HeardTune scale;
    for (const NoteGroup& step : Pupil::Puzzle().SolutionNotes()) {
        scale.push_back({{ToInt(InstrumentManager::Instance()->GetOctaveFixedNote(instrument, step.notes.at(0)))}});
    }
    return scale;
}

// Each step that is no rest: its slot, or none where its block stands fixed.
std::vector<SnapController*> SoundingSteps() {
    std::vector<SnapController*> steps;
    for (const Ref<Object>& step : Pupil::Puzzle().SongNoteStepObjects()) {
        SnapController* slot = step->Get<SnapController>();
        const NoteObject* block = step->Get<NoteObject>();
        const PuzzleNotePillarController* pillar = slot ? slot->PillarController() : nullptr;
        const bool isRest = (block && block->GetNote() == Note::Z) || (pillar && pillar->IsEmptyNote());
        if (!isRest) steps.push_back(slot);
    }
    return steps;
}

// From height to height, until it sounds right.
void Slide(Pupil& pupil, PuzzleNotePillarController& pillar, const HeardSound& wanted) {
    if (!pupil.BringIntoView(pillar.grip->Position().XY())) Pupil::GiveUp("a pillar is out of reach");
    size_t mark = Pupil::SoundMark();
    const auto soundsRight = [&] {
        const HeardTune heard = Pupil::HeardSince(mark);
        return !heard.empty() && heard.back() == wanted;
    };
    const Vector2 grip = pillar.grip->Position().XY();
    const float start = pillar.Owner().Position().y;
    pupil.Hold(*pillar.grip);
    for (const float height : pillar.Heights()) {
        if (soundsRight()) break;
        pupil.Lead({grip.x, grip.y + height - start});
        pupil.Frames(3);
    }
    const bool isFound = soundsRight();
    pupil.LetGo();
    if (!isFound) Pupil::GiveUp("a pillar sounds right at no height");
}

void PlaceSteps(Pupil& pupil) {
    const std::vector<SnapController*> steps = SoundingSteps();
    const HeardTune tune = Pupil::DoesCreaturePlay() ? pupil.ListenToCreature() : KnownScale();
    if (tune.size() != steps.size()) Pupil::GiveUp(Join("it heard ", tune.size(), " notes for ", steps.size(), " steps"));

    std::vector<SnapController*> slots;
    HeardTune sounds;
    for (size_t index = 0; index < steps.size(); ++index) {
        if (!steps[index]) continue;
        if (PuzzleNotePillarController* pillar = steps[index]->PillarController()) {
            if (!pillar->IsPillarMovementDisabled()) Slide(pupil, *pillar, tune[index]);
            continue;
        }
        slots.push_back(steps[index]);
        sounds.push_back(tune[index]);
    }
    pupil.FillSlots(slots, sounds);
}

const PupilWayRow scales({ELevelType::Stairs, PlaceSteps}), melodies({ELevelType::Melody, PlaceSteps});
}  // namespace
