// The view of a PuzzleBaseController on a phone, where a finger would hide the smallest blocks and their slots.

#include <algorithm>

#include "engine/device/screen.h"
#include "engine/drawing/bounds.h"
#include "engine/drawing/camera.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_close_up.h"

namespace {
constexpr float SmallestBlock = 6;                         // millimetres, where the puzzle leaves that room
constexpr float BesideBird = 1.2f, BesideCreature = 0.9f;  // units from their middle to the rim, or to the buttons
constexpr float BesideBank = 2.4f;                         // behind the bird, with the first column of the blocks
// In slots: the ground and the steps down to the rim, a figure on the ground, and the free blocks from the highest step's middle.
constexpr float BelowGround = 0.4f, BelowStep = 0.65f, BelowPillar = 1.15f, Figure = 1.6f, FreeBlocks = 1.6f;
constexpr int RowsOfPillars = 6;
constexpr float TopRow = 0.14f, TopButtons = 0.17f;  // shares of the view's height
constexpr float LeftColumn = 0.32f, RightColumn = 0.18f, PlayButton = 0.31f;
constexpr float AroundSlots = 0.65f;      // slots, from a step's middle
constexpr float Rounding = 0.01f;         // units
constexpr float SlightlyFurther = 1.25f;  // than usual, rather than somebody under a button
constexpr float Closer = 0.9f;            // of the whole puzzle's size: for less nobody is left out
constexpr float MuchCloser = 0.8f;        // of the usual size: for less the view stands still while a block is carried

bool HasNarrowBlocks() { return IsRiverPuzzleKind() || IsPuzzleKind(ELevelType::Stairs, ELevelType::Melody); }

// As close as fingers need it, but with all steps, and none under the buttons.
std::optional<Rect> ViewOfSteps(Rect steps, float closestSize, float usualSize) {
    for (float size = closestSize; size < MuchCloser * usualSize;
         size += TunerPuzzles::Instance()->cameraDefaultSizeSearchIncrement) {
        const float height = 2 * size;
        const Rect area{steps.min - Vector2{RightColumn * height, 0}, steps.max + Vector2{PlayButton, TopRow} * height};
        if (area.Height() <= height && area.Width() <= height * Screen::Aspect())
            return Rect::Around(area.Center(), Vector2{Screen::Aspect(), 1} * height);
    }
    return {};
}
}  // namespace

void PuzzleBaseController::CloseInForFingers() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    PuzzleCloseUp& closeUp = *camera.Get<PuzzleCloseUp>();
    closeUp.SetViews({});  // those of the last puzzle, perhaps in a window of another size
    if (!Screen::IsPhone() || !HasNarrowBlocks()) return;
    if (const auto view = CloseView(SlightlyFurther * camera.CameraOrthographicSize(), true)) {
        camera.SetCameraSize(view->Height() / 2);
        camera.Owner().SetPositionXY(view->Center());
    }
    const Rect whole = camera.GetCamera().View();
    PuzzleCloseUp::Views views;
    if (m_Hints.empty()) views.atWork = WorkView(whole);  // a hand may point at everybody

    const Vector2 margin = Vector2{1, 1} * AroundSlots * GridManager::Instance()->slotSize;
    float lowest = std::min(m_FirstNoteBlockPos.y, m_LastNoteBlockPos.y);
    for (const Ref<Object>& step : m_SongNoteStepObjects) lowest = std::min(lowest, step->Position().y);
    const Rect steps{Vector2{m_FirstNoteBlockPos.x, lowest} - margin,
                     Vector2{m_LastNoteBlockPos.x, m_HighestNoteBlockPos.y} + margin};
    const Rect usual = IsRiverPuzzleKind() ? whole : views.atWork.value_or(whole);
    views.slots = ViewOfSteps(steps, SizeForFingers(), usual.Height() / 2);
    closeUp.SetViews(views);
}

// From the size that fingers need to the usual one: the first that frames what it must show, as `frame` decides.
std::optional<Rect> PuzzleBaseController::ClosestView(EShown shown, float usualSize, const Frame& frame) const {
    for (float size = SizeForFingers(); size <= usualSize; size += TunerPuzzles::Instance()->cameraDefaultSizeSearchIncrement) {
        for (const bool isCreatureAboveButton : {true, false}) {
            const Rect area = LeastArea(shown, size, isCreatureAboveButton);
            if (const auto view = frame(area, Vector2{Screen::Aspect(), 1} * 2 * size)) return view;
        }
    }
    return {};
}

std::optional<Rect> PuzzleBaseController::CloseView(float usualSize, bool isWhole) const {
    if (!Screen::IsPhone() || !HasNarrowBlocks()) return {};
    return ClosestView(EShown::All, usualSize, [isWhole](const Rect& area, Vector2 view) -> std::optional<Rect> {
        if (area.Height() > view.y || (isWhole && area.Width() > view.x)) return {};
        return Rect::Around(area.Center(), view);
    });
}

// Whoever is left out shows as far as there is room, but no bird under the buttons. A swipe reaches him, as in a long melody.
std::optional<Rect> PuzzleBaseController::WorkView(const Rect& whole) const {
    const float birdsHead = StartPosition().y + Figure * GridManager::Instance()->slotSize;
    return ClosestView(EShown::Pieces, Closer * whole.Height() / 2, [&](const Rect& area, Vector2 view) -> std::optional<Rect> {
        const bool isFromLeft = IsRiverPuzzleKind() || birdsHead > area.Center().y + (0.5f - LeftColumn) * view.y;
        const float x = isFromLeft ? area.min.x + view.x / 2 : area.max.x - view.x / 2;
        const Vector2 room = (whole.Size() - view) / 2, way = Vector2{x, area.Center().y} - whole.Center();
        const Vector2 inside{Clamp(way.x, -room.x, room.x), Clamp(way.y, -room.y, room.y)};
        const Rect found = Rect::Around(whole.Center() + inside, view), withRim = Grown(found, Rounding);
        if (!withRim.Contains(area.min) || !withRim.Contains(area.max)) return {};
        return found;
    });
}

// The least that a view of that size must show: the larger it is, the more of the world lies under the buttons.
// The creature stands above the play button, or beside it.
Rect PuzzleBaseController::LeastArea(EShown shown, float size, bool isCreatureAboveButton) const {
    const GridManager& grid = *GridManager::Instance();
    const bool isWhole = shown == EShown::All;
    const float slot = grid.slotSize, height = 2 * size;
    const Vector2 start = StartPosition(), end = EndPosition(), pile = PileBeforeStart();
    const float creature = end.x + TunerPuzzles::Instance()->dictationNpcPosOffset + BesideCreature;
    if (IsRiverPuzzleKind()) {
        const Vector2 last = m_LastNoteBlockPos + Vector2{AroundSlots, -AroundSlots} * slot;
        return {{start.x - BesideBank - pile.x, isWhole ? start.y - PlayButton * height : last.y},
                {isWhole ? creature : last.x + PlayButton * height,
                 start.y + std::max(Figure * slot + TopRow * height, pile.y + LeftColumn * height)}};
    }
    const auto [lowest, highest] =
        std::ranges::minmax(m_SongNoteStepObjects, {}, [](const Object* step) { return step->Position().y; });
    const float low = lowest->Position().y, high = highest->Position().y;
    const bool isOnPillars = !m_PillarControllers.empty();
    const float ground = isWhole ? std::min(start.y, end.y) : end.y;
    const float bottom = std::min(ground - BelowGround * slot, low - (isOnPillars ? BelowPillar : BelowStep) * slot);
    const float steps = isOnPillars
                            ? std::max(high, low + RowsOfPillars * grid.PuzzleSlotSizeVertical()) + slot / 2 + TopRow * height
                            : high + FreeBlocks * slot + TopButtons * height;
    const float top = std::max(steps, end.y + Figure * slot + TopRow * height);
    return {{isWhole ? start.x - BesideBird : m_FirstNoteBlockPos.x - AroundSlots * slot,
             isCreatureAboveButton ? std::min(bottom, end.y - PlayButton * height) : bottom},
            {creature + (isCreatureAboveButton ? RightColumn : PlayButton) * height,
             isWhole ? std::max(top, start.y + Figure * slot + LeftColumn * height) : top}};
}

float PuzzleBaseController::SizeForFingers() const {
    float shortest = 1;
    for (const float length : m_SolutionNoteLengthMultiplier) shortest = std::min(shortest, length);
    if (IsRiverPuzzleKind()) shortest *= Tuner::Instance()->RiverPuzzleSlotSizeMultiplier();
    return shortest * GridManager::Instance()->slotSize * static_cast<float>(Screen::Height()) /
           (2 * SmallestBlock * Screen::PixelsPerMillimetre());
}
