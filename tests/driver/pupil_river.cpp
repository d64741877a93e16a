// The pupil's way with rivers.
#include "engine/physics/rigid_body.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/puzzle/types/river/water_physics.h"
#include "tests/driver/pupil.h"

namespace {
constexpr int MostRounds = 5;
// Separates bobbing from falling: at -0.3 a block counts as afloat, at -0.8 as falling.
constexpr float FastestSwell = 0.5f;  // units a second
constexpr float Near = 0.1f;          // a settled block lies no farther from its place

// Where a heard note belongs.
struct Place {
    HeardSound sound;
    Vector2 middle;
    float width = 0;
    NoteObject* block = nullptr;
};

// The width of a block whose length multiplier is 1; all other widths are multiples of it.
float QuarterWidth() { return Tuner::Instance()->RiverPuzzleSlotSizeMultiplier() * GridManager::Instance()->slotSize; }
float WidthOf(const NoteObject& block) { return QuarterWidth() * block.NoteLengthMultiplier(); }
float XOf(const NoteObject* block) { return block->Owner().Position().x; }
// Asks for the loose blocks anew each time, so the answer holds for this moment only.
bool IsLoose(NoteObject* block) { return std::ranges::count(Pupil::LooseBlocks(), block) > 0; }

// Holds whatever is submerged, so rests and fixed blocks are among them.
std::vector<NoteObject*> Swimming() {
    std::vector<NoteObject*> blocks;
    for (const Object* object : WaterPhysics::Instance()->SubmergedObjects()) blocks.push_back(object->Get<NoteObject>());
    return blocks;
}

// It measures the notes off from the left bank, around the rests that it sees.
std::vector<Place> PlacesOf(const HeardTune& tune) {
    std::vector<Place> places;
    // The left edge of the next note. Each rest and each note moves it on by its own width.
    float edge = Pupil::Puzzle().StartGroundTransform()->Position().x + Tuner::Instance()->riverGroundToNotesMarginX;
    for (const HeardSound& sound : tune) {
        for (const NoteObject* rest : Swimming()) {
            // A rest counts if its left edge lies at the present one. With the edge at 3.0, a rest
            // of width 2 around 4.0 moves it to 5.0.
            if (rest->IsEmptyNote() && std::abs(XOf(rest) - WidthOf(*rest) / 2 - edge) < Near) edge += WidthOf(*rest);
        }
        // A length of 4 is one quarter width, so a length of 8 takes two, and its middle lies one
        // quarter width past the edge.
        const float width = QuarterWidth() * static_cast<float>(sound.length) / 4;
        places.push_back({sound, {edge + width / 2, Pupil::Puzzle().HighestNoteBlockPos().y}, width});
        edge += width;
    }
    return places;
}

// The length is checked first because SoundOf has to touch a block that it doesn't know yet.
bool Suits(Pupil& pupil, NoteObject& block, const Place& place) {
    return block.NoteLength() == place.sound.length && pupil.SoundOf(block) == place.sound;
}

// Gives each place its block: the one that swims there already, else the uppermost on the bank, else any. False where it must
// have misheard, as when a block has knocked in between.
bool Choose(Pupil& pupil, std::vector<Place>& places) {
    std::vector<NoteObject*> spare = Pupil::LooseBlocks();
    // All swimming blocks are matched before any gap is filled. Otherwise an early place could
    // take a spare that already lies right for a later one.
    for (Place& place : places) {
        place.block = nullptr;
        for (NoteObject* block : Swimming()) {
            const float offset = std::abs(XOf(block) - place.middle.x);
            if (place.block && !IsLoose(place.block)) break;  // a loose one may be squeezed in on top of it
            // A loose block may be off by half the width but must sound right. A fixed one is
            // judged by its position alone. For a place of width 2 that means 1 unit against 0.1.
            if (IsLoose(block) ? offset < place.width / 2 && Suits(pupil, *block, place) : offset < Near) place.block = block;
        }
        std::erase(spare, place.block);
    }
    // The negated height puts the uppermost block first.
    std::ranges::stable_sort(spare, {}, [](const NoteObject* block) { return -block->Owner().Position().y; });
    for (Place& place : places) {
        if (place.block) continue;
        const auto found = std::ranges::find_if(spare, [&](NoteObject* block) { return Suits(pupil, *block, place); });
        // Places after this one may still have no block, so the caller mustn't use them after a
        // false.
        if (found == spare.end()) return false;
        place.block = *found;
        spare.erase(found);
    }
    return true;
}

// Needs a place that has its block, so it may be asked only after Choose has returned true.
bool IsThere(const Place& place) {
    const Vector2 offset = place.block->Owner().Position().XY() - place.middle;
    return place.block->WaterInteraction()->IsSubmerged() && std::abs(offset.x) < place.width / 2 && std::abs(offset.y) < 0.4f;
}

bool IsInOrder(const std::vector<Place>& places) {
    return std::ranges::all_of(places,
                               [](const Place& place) {
                                   Place widened = place;
                                   // Allows 0.15 more on either side, since blocks push each other
                                   // a little. Widened places can overlap, hence the check of the
                                   // order from left to right as well.
                                   widened.width += 0.3f;
                                   return IsThere(widened);
                               }) &&
           std::ranges::is_sorted(places, {}, [](const Place& place) { return XOf(place.block); });
}

void ClearStrays(Pupil& pupil, const std::vector<Place>& places) {
    const Vector2 bank = Pupil::Puzzle().StartGroundTransform()->Position().XY();
    for (const Place& place : places) {
        // Only chosen blocks that lie past the bank in the wrong spot are moved, to a point left
        // of it and above. One that still waits on the bank stays there.
        if (!IsThere(place) && IsLoose(place.block) && XOf(place.block) > bank.x)
            pupil.Carry(*place.block, bank + Vector2{-2.4f, 1.8f});
    }
}

void WaitForAllBlocks(Pupil& pupil) {
    // All conditions must hold for all blocks in the same look. A block that lands during the
    // dictation would add its own sound to what HeardSince collects.
    pupil.Await("the last block", [] {
        return std::ranges::all_of(Pupil::Puzzle().NoteObjectScripts(), [](const NoteObject* block) {
            const bool isFalling = block->Owner().Get<RigidBody>()->velocity.y < -FastestSwell;  // it will sound as it lands
            return block->Owner().IsActive() && !block->WaterInteraction()->IsSinking() && !block->isIntroCollisionSound &&
                   !isFalling;
        });
    });
}

void PlaceRhythm(Pupil& pupil) {
    WaitForAllBlocks(pupil);
    std::vector<Place> places = PlacesOf(pupil.ListenToCreature());
    for (int round = 0; round < MostRounds; ++round) {
        // A failed choice uses up a round too, and the new hearing replaces all places along with
        // their blocks.
        if (!Choose(pupil, places)) {
            places = PlacesOf(pupil.ListenToCreature());
            continue;
        }
        ClearStrays(pupil, places);
        for (const Place& place : places) {
            // Whether the block arrived isn't checked here; IsInOrder judges all of them together
            // after the wait.
            if (!IsThere(place) && IsLoose(place.block)) pupil.Carry(*place.block, place.middle + Vector2{0, 0.05f});
        }
        // The waits grow from 0.8 to 4 over the five rounds.
        pupil.Wait(0.8f * float(round + 1));  // a block that lies on two others slides in slowly
        if (IsInOrder(places)) return;
    }
    Pupil::GiveUp("its blocks don't stay in the river as it lays them");
}

const PupilWayRow beats({ELevelType::RiverBasic, PlaceRhythm}), rhythms({ELevelType::RiverMelody, PlaceRhythm});
}  // namespace
