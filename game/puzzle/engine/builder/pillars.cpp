// The pillars of a PuzzleBaseController, and which notes they pass.

#include <algorithm>

#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/ui/behaviours/params.h"

namespace {
constexpr int LeastRows = 7, MostRowsBelowSolution = 2;  // lower down lies the water
// Kept free under the upper edge of the view, in addition to one row, when SetPillarBoundaries
// works out the top of the travel.
constexpr float SlotsBelowTop = 2.3f;

// Both ends included.
struct NoteRange {
    Note low = Note::Z, high = Note::Z;
};

NoteRange RangeOf(std::span<const NoteGroup> solution) {
    // Starts the wrong way round, so that the first sounding note sets both ends. Rests are passed
    // over, as Z would otherwise become the low end. If all steps are rests, low stays above high.
    NoteRange range{.low = Note::MaxValue, .high = Note::Z};
    for (const NoteGroup& step : solution) {
        const Note note = PuzzleBaseController::FirstNote(step);
        if (note != Note::Z) range = {std::min(range.low, note), std::max(range.high, note)};
    }
    return range;
}

// What the instrument has between two heights, but at least the solution and, where it can, seven rows.
NoteRange Travel(NoteRange solution, float bottomY, float topY) {
    const NoteManager& notes = *NoteManager::Instance();
    const GridManager& grid = *GridManager::Instance();
    // From here on heights are counted as indices into this scale, one for each row.
    const std::vector<Note>& scale = notes.ScaleNotes();
    const auto isPlayable = [&](int index) {
        return InstrumentManager::Instance()->IsSupportedNote(GameController::Instance()->currentPuzzleInstrument,
                                                              scale.at(index));
    };
    // The solution's lowest note is the upper limit for the start of the range: the search below
    // stops there, even if the instrument lacks that note.
    const int lowestNeeded = notes.GetScaleNoteIndex(solution.low);
    // Takes the row nearest the bottom, but none above the solution and, by the next line, none
    // more than two rows below it. With the solution at index 10 and the bottom at 5, the start is
    // 8.
    int low = std::min(lowestNeeded, notes.GetScaleNoteIndex(grid.GetClosestGridNoteFromPosY(bottomY)));
    low = std::max(low, lowestNeeded - MostRowsBelowSolution);
    while (low < lowestNeeded && !isPlayable(low)) ++low;

    // Counts the rows that fit, the lowest included. A distance of 4.6 rows is cut to 4 and gives
    // 5.
    const int rows =
        1 + static_cast<int>((topY - grid.GetPuzzleGridNotePositionY(scale.at(low))) / grid.PuzzleSlotSizeVertical());
    // From a start of 8, five fitting rows are raised to seven and end at 14. In a scale of only
    // 12 notes the end is 11.
    int high = std::min<int>(low + std::max(rows, LeastRows), std::ssize(scale)) - 1;
    while (high > low && !isPlayable(high)) --high;
    // The solution wins over the view: if its highest note lies above the range found, the range
    // is stretched up to it.
    return {scale.at(low), std::max(scale.at(high), solution.high)};
}

// As many notes of the song's own scale as the range has chromatic ones, from about the same place on.
NoteRange InSongScale(NoteRange range) {
    const std::vector<Note>& scale = NoteManager::Instance()->SongInfoScaleNotes();
    // Finds the first note of the song at or above the low end, which needs a scale in ascending
    // order.
    const auto firstShared = std::ranges::lower_bound(scale, range.low);
    if (firstShared == scale.end()) return {Note::MaxValue, Note::MaxValue};
    // Steps back by as many places as that note lies above the low end. If it is index 4 and one
    // semitone higher, the range begins at 3; near the start of the scale it is held at 0.
    const int low = std::max<int>(firstShared - scale.begin() - (*firstShared - range.low), 0);
    return {scale.at(low), scale.at(std::min<int>(low + (range.high - range.low), std::ssize(scale) - 1))};
}

// In the chromatic scale, an interval or a chord of the song's own scale moves in that.
bool MovesInSongScale(const PuzzleNotePillarController& pillar) {
    const NoteManager& notes = *NoteManager::Instance();
    const auto isOfSong = [&](Note note) { return std::ranges::binary_search(notes.SongInfoScaleNotes(), note); };
    const std::vector<Note>& solution = pillar.SolutionNoteArray();
    // A single note stays with the chromatic travel, and so does a group with even one note
    // foreign to the song's scale.
    return notes.GetCurrentScaleType() == ScaleType::Chromatic && solution.size() >= 2 && std::ranges::all_of(solution, isOfSong);
}

// Shifted as little as it takes to hold the note.
NoteRange Reaching(NoteRange range, Note note) {
    const NoteManager& notes = *NoteManager::Instance();
    const int low = notes.GetSongInfoScaleNoteIndex(range.low), high = notes.GetSongInfoScaleNoteIndex(range.high);
    // The shift is 0 while the note lies inside. For a range of 3 to 9 and a note at 11, Clamp
    // gives 9 and the shift is 2, so the range becomes 5 to 11 and keeps its width.
    const int index = notes.GetSongInfoScaleNoteIndex(note), shift = index - Clamp(index, low, high);
    return {notes.SongInfoScaleNotes().at(low + shift), notes.SongInfoScaleNotes().at(high + shift)};
}
}  // namespace

// Places the block first and then ties it to a new pillar at the same spot. The block is fixed to
// the pillar's own slot, so it belongs to the step and is not one of the floating blocks.
PuzzleNotePillarController& PuzzleBaseController::CreateNotePillar(Vector3 position, const NoteGroup& noteGroup) {
    NoteObject& block = PlaceBlock(position, noteGroup);
    Object& object = Instantiate(*PuzzleScreenController::Instance()->prefabPillar, {.parent = &Owner(), .position = position});
    object.SetName(object.Name() + " " + NoteManager::GetTextNoteGroup(noteGroup));
    PuzzleNotePillarController& pillar = *object.Get<PuzzleNotePillarController>();
    pillar.SetNoteObject(&block);
    m_PillarControllers.push_back(&pillar);
    // The first child of the pillar prefab has to carry the slot. It joins the other slots of the
    // song, so that code which walks through those finds pillars too.
    m_SongSnapControllers.push_back(object.Children().at(0)->Get<SnapController>());

    block.GetGrabbable()->SetFixed(true, noteGroup);
    block.GetGrabbable()->SetFixedTarget(pillar.parentNoteSlot);
    block.SetNeutralColor();
    return pillar;
}

// By the view with which the playing begins.
void PuzzleBaseController::SetPillarBoundaries() {
    if (m_PillarControllers.empty()) return;
    const GridManager& grid = *GridManager::Instance();
    // The camera's starting height and default zoom are used, not its present state, so the result
    // does not depend on where the camera happens to be. The zoom value is half the height of the
    // view.
    const float middle = m_PuzzleCameraHandler->CameraStartPosY(),
                size = m_PuzzleCameraHandler->GetPuzzleCameraZoom().DefaultZoomValue();
    // With a slot and a row of 1 each, a middle of 0 and a size of 6, the travel reaches from -5
    // up to 2.7.
    const float topY = middle + size - grid.PuzzleSlotSizeVertical() - SlotsBelowTop * grid.slotSize;
    const NoteRange travel = Travel(RangeOf(m_SolutionNotes), middle - size + grid.slotSize, topY);

    for (const Ref<PuzzleNotePillarController>& pillar : m_PillarControllers) {
        const bool isSongScale = MovesInSongScale(*pillar);
        // Decided for each pillar, as their groups differ. The shift in Reaching makes sure that
        // the pillar's own solution note is within its range.
        const NoteRange range = isSongScale ? Reaching(InSongScale(travel), pillar->SolutionNote()) : travel;
        // The heights are the same for all pillars, whichever scale they move in. That is why
        // InSongScale aims at as many notes as the shared travel has.
        pillar->SetBoundaries(grid.GetPuzzleGridNotePositionY(travel.low), grid.GetPuzzleGridNotePositionY(travel.high));
        pillar->SetNoteList(isSongScale, range.low, range.high);
        pillar->SetStartPosition();
    }
}
