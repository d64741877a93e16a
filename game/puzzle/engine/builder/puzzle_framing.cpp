#include "game/puzzle/engine/builder/puzzle_framing.h"

#include <algorithm>
#include <numeric>

#include "engine/device/screen.h"
#include "engine/drawing/bounds.h"
#include "game/core/context/tuner.h"
#include "game/core/util/resolution_utils.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"

namespace {
constexpr float SingleStepSize = 4.25f, SingleStepBoxSize = 5.2f;
constexpr float ScrollingPillarOffsetFactor = 1.3f;
constexpr float FreeBlocksAboveSteps = 1.4f;  // slots, to the top of their lowest row
constexpr float StepsCore = 0.6f;             // slots; no button lies over that

// ---- On a phone
constexpr float SmallestBlock = 6;                         // millimetres, where the puzzle leaves that room
constexpr float BesideBird = 1.2f, BesideCreature = 0.9f;  // units from their middle to the rim, or to the buttons
constexpr float BesideEars = 0.5f;                         // the same at a river, whose musician's ears reach up to the buttons
constexpr float BirdsWidth = 1.4f;                         // units, without its tail
constexpr float BesideBank = 2.4f;                         // behind the bird, with the first column of the blocks
// In slots: the ground and the steps down to the rim, a figure on the ground, and the free blocks from the highest step's middle.
constexpr float BelowGround = 0.4f, BelowStep = 0.65f, BelowPillar = 1.15f, Figure = 1.6f, FreeBlocks = 1.6f;
constexpr int RowsOfPillars = 6;
constexpr float AroundSlots = 0.65f;      // slots, from a step's middle
constexpr float Rounding = 0.01f;         // units
constexpr float SlightlyFurther = 1.25f;  // than usual, rather than somebody under a button
constexpr float Closer = 0.9f;            // of the whole puzzle's size: for less nobody is left out
constexpr float MuchCloser = 0.8f;        // of the usual size: for less the view stands still while a block is carried

bool IsBoxScreen() { return ResolutionUtils::GetScreenAspectType() == EScreenAspectType::Box; }
bool IsHarmonyPuzzle() { return IsPuzzleKind(ELevelType::Interval, ELevelType::Chord); }
bool HasNarrowBlocks() { return IsRiverPuzzleKind() || IsPuzzleKind(ELevelType::Stairs, ELevelType::Melody); }

float Slot() { return GridManager::Instance()->slotSize; }
Vector2 ViewOfSize(float size) { return Vector2{Screen::Aspect(), 1} * 2 * size; }
Rect InView(const Rect& button, const Rect& view) {
    return {view.min + button.min * view.Height(), view.min + button.max * view.Height()};
}
}  // namespace

Rect PuzzleFraming::WholePuzzle() const {
    const Rect usual = FindDefaultCameraStartPosition(FindDefaultCameraZoomValue(), true);
    return CloseView(SlightlyFurther * usual.Height() / 2, true).value_or(usual);
}

float PuzzleFraming::FindDefaultCameraZoomValue() const {
    if (m_Subject.stageSize > 0) return m_Subject.stageSize;

    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const float width = m_Subject.end.x - m_Subject.start.x + m_Subject.pile.x;
    const float size = PuzzleBaseController::GetCameraZoomValue(width) + tuner.CameraDefaultSizeOffset();
    if (IsPuzzleKind(ELevelType::Compose)) return std::max(size, tuner.CameraMinSizePhrasePuzzle());
    if (IsRiverPuzzleKind()) {
        const int crowd = std::max(m_Subject.blocksToFall - tuner.cameraExtraSizeOffsetRhythmBlocksMin, 0);
        return std::max(size + crowd * tuner.CameraExtraSizeOffsetRhythmBlocksValue(), tuner.CameraMinSizeRhythmPuzzle());
    }
    if (m_Subject.lengths.size() == 1) return IsBoxScreen() ? SingleStepBoxSize : SingleStepSize;
    const bool isPillarMelody = IsPuzzleKind(ELevelType::Melody) && m_Subject.isOnPillars;
    return std::max({size, tuner.CameraMinSizeMelodyPuzzle(), isPillarMelody ? tuner.CameraMinSizeMelodyPillars() : 0});
}

// On a phone it is larger than the row. A line of steps that rises has no height to spare for that.
float PuzzleFraming::PlayButtonMargin(float size) const {
    const bool isFlat = IsRiverPuzzleKind() || IsPuzzleKind(ELevelType::Compose);
    return Screen::IsPhone() && isFlat ? m_Buttons.PlayButton() * 2 * size : ButtonMargin(size);
}

// From the lowest that must be seen up to the top of the room for the free blocks.
PuzzleFraming::Heights PuzzleFraming::HeightsToShow() const {
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const float slot = Slot(), start = m_Subject.start.y;
    if (IsRiverPuzzleKind()) {
        return {.bottom = start - slot * tuner.cameraBottomOffsetNoteSlotsRiver,
                .top = start + slot * tuner.cameraTopOffsetGridSlotSizeRiver,
                .freeBlocks = start};
    }
    const auto [lowest, highest] = HeightsOfSteps();
    const float highestTop = highest + (m_Subject.isOnPillars ? 0 : slot / 2);
    const float room = slot * tuner.cameraTopOffsetGridSlotSizeMelody + (IsPuzzleKind(ELevelType::Compose) ? slot / 2 : 0);
    return {.bottom = lowest - slot / 2 - slot * tuner.cameraBottomOffsetNoteSlotsMelody,
            .top = std::max({highestTop, start, m_Subject.end.y}) + room,
            .freeBlocks = highestTop + slot * FreeBlocksAboveSteps};
}

std::pair<float, float> PuzzleFraming::HeightsOfSteps() const {
    const auto [lowest, highest] = std::ranges::minmax(m_Subject.steps, {}, &Vector2::y);
    return {lowest.y, highest.y};
}

// The creature stands beyond the end of a line of steps, and must keep clear of the buttons on the right.
Rect PuzzleFraming::FindDefaultCameraStartPosition(float size, bool isRecalculateZoomValue) const {
    const float beyondEnd = IsHarmonyPuzzle() ? 0 : TunerPuzzles::Instance()->dictationNpcPosOffset;
    const float middle = (m_Subject.start.x - m_Subject.pile.x + m_Subject.end.x + beyondEnd) / 2;
    const auto viewFrom = [middle](float bottom, float size) { return Rect::Around({middle, bottom + size}, ViewOfSize(size)); };
    const float lowerPlatform = std::min(m_Subject.start.y, m_Subject.end.y);
    if (IsPuzzleKind(ELevelType::Interval)) return viewFrom(lowerPlatform - ButtonMargin(size), size);
    if (IsPuzzleKind(ELevelType::Chord)) return viewFrom(m_Subject.stageBottom, size);

    const Heights heights = HeightsToShow();
    const auto bottom = [&] { return std::min(lowerPlatform - PlayButtonMargin(size), heights.bottom); };
    const auto top = [&] { return std::max(heights.top, heights.freeBlocks + ButtonMargin(size)); };
    while (isRecalculateZoomValue && bottom() + 2 * size < top())
        size += TunerPuzzles::Instance()->cameraDefaultSizeSearchIncrement;
    return viewFrom(bottom(), size);
}

// ---- A long melody is first shown whole, and then played from its left end

bool PuzzleFraming::IsValidMelodySolutionForIntroZoomIn() const {
    const int beats = RoundToInt(std::accumulate(m_Subject.lengths.begin(), m_Subject.lengths.end(), 0.f));
    return IsPuzzleKind(ELevelType::Melody) && beats > TunerPuzzles::Instance()->MinFourNotesForIntroZoom();
}

std::optional<Rect> PuzzleFraming::ScrollingView(const Rect& whole) const {
    if (!IsValidMelodySolutionForIntroZoomIn()) return {};
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const float usualSize = FindDefaultCameraStartPosition(tuner.CameraPuzzleIntroZoomIn(), true).Height() / 2;
    const Rect view = CloseView(usualSize, false).value_or(FindDefaultCameraStartPosition(usualSize, false));
    if (view.Height() > whole.Height() - Rounding) return {};
    const float lift = m_Subject.isOnPillars ? tuner.PillarsCameraOffsetPosY() * ScrollingPillarOffsetFactor : 0;
    const float closest = view.Height() / 2, furthest = std::min(SlightlyFurther * closest, whole.Height() / 2);
    const auto leftEnd = [&](float size, float shareBelow) {
        const Vector2 corner{whole.min.x, view.min.y + lift - shareBelow * 2 * (size - closest)};
        return Rect{corner, corner + ViewOfSize(size)};
    };
    for (float size = closest; size < furthest; size += tuner.cameraDefaultSizeSearchIncrement) {
        for (const float shareBelow : {1.f, 0.5f, 0.f}) {  // room below lifts the steps, above it lowers the bird
            const Rect found = leftEnd(size, shareBelow);
            if (!IsStepCovered(found) && !IsBirdCovered(found)) return found;
        }
    }
    return leftEnd(closest, 0);
}

// ---- On a phone

PuzzleCloseUp::Views PuzzleFraming::CloserViews(const Rect& whole) const {
    if (!Screen::IsPhone() || !HasNarrowBlocks()) return {};
    PuzzleCloseUp::Views views;
    if (!m_Subject.hasHints) views.atWork = WorkView(whole);
    const Rect usual = IsRiverPuzzleKind() ? whole : views.atWork.value_or(whole);
    views.slots = ViewOfSteps(usual.Height() / 2);
    return views;
}

// As close as fingers need it, but with all steps, and none under the buttons.
std::optional<Rect> PuzzleFraming::ViewOfSteps(float usualSize) const {
    const Vector2 first = m_Subject.firstStep, last = m_Subject.lastStep, margin = Vector2{1, 1} * AroundSlots * Slot();
    float lowest = std::min(first.y, last.y);
    for (const Vector2 step : m_Subject.steps) lowest = std::min(lowest, step.y);
    const Rect steps{Vector2{first.x, lowest} - margin, Vector2{last.x, m_Subject.highestStep.y} + margin};
    for (float size = SizeForFingers(); size < MuchCloser * usualSize;
         size += TunerPuzzles::Instance()->cameraDefaultSizeSearchIncrement) {
        const Vector2 view = ViewOfSize(size);
        const Rect area{steps.min - Vector2{m_Buttons.LeftColumn(), 0} * view.y,
                        steps.max + Vector2{m_Buttons.PlayButton(), m_Buttons.TopRow()} * view.y};
        if (area.Height() <= view.y && area.Width() <= view.x) return Rect::Around(area.Center(), view);
    }
    return {};
}

// From the size that fingers need to the usual one: the first that frames what it must show, as `frame` decides.
std::optional<Rect> PuzzleFraming::ClosestView(EShown shown, float usualSize, const Frame& frame) const {
    for (float size = SizeForFingers(); size <= usualSize; size += TunerPuzzles::Instance()->cameraDefaultSizeSearchIncrement) {
        for (const bool isCreatureAboveButton : {true, false}) {
            if (const auto view = frame(LeastArea(shown, size, isCreatureAboveButton), ViewOfSize(size))) return view;
        }
    }
    return {};
}

std::optional<Rect> PuzzleFraming::CloseView(float usualSize, bool isWhole) const {
    if (!Screen::IsPhone() || !HasNarrowBlocks()) return {};
    return ClosestView(EShown::All, usualSize, [isWhole](const Rect& area, Vector2 view) -> std::optional<Rect> {
        if (area.Height() > view.y || (isWhole && area.Width() > view.x)) return {};
        return Rect::Around(area.Center(), view);
    });
}

// Whoever is left out shows as far as there is room, but no bird under the buttons. A swipe reaches him, as in a long melody.
std::optional<Rect> PuzzleFraming::WorkView(const Rect& whole) const {
    const float birdsHead = m_Subject.start.y + Figure * Slot();
    return ClosestView(EShown::Pieces, Closer * whole.Height() / 2, [&](const Rect& area, Vector2 view) -> std::optional<Rect> {
        const bool isBirdHigh = birdsHead > area.Center().y + (0.5f - m_Buttons.LeftColumnFromTop()) * view.y;
        const bool isFromLeft = IsRiverPuzzleKind() || isBirdHigh;
        for (const float x : {isFromLeft ? area.min.x + view.x / 2 : area.max.x - view.x / 2, area.max.x - view.x / 2}) {
            const Vector2 room = (whole.Size() - view) / 2, way = Vector2{x, area.Center().y} - whole.Center();
            const Vector2 inside{Clamp(way.x, -room.x, room.x), Clamp(way.y, -room.y, room.y)};
            const Rect found = Rect::Around(whole.Center() + inside, view), withRim = Grown(found, Rounding);
            if (withRim.Contains(area.min) && withRim.Contains(area.max) && !IsBirdCovered(found)) return found;
        }
        return {};
    });
}

bool PuzzleFraming::IsBirdCovered(const Rect& view) const {
    const Vector2 size{BirdsWidth, Figure * Slot()};
    const Rect bird = Rect::Around(m_Subject.start + Vector2{0, size.y / 2}, size);
    return Grown(bird, -Rounding).Overlaps(InView(m_Buttons.keyboard, view));
}

bool PuzzleFraming::IsStepCovered(const Rect& view) const {
    const Rect button = InView(m_Buttons.play, view);
    return std::ranges::any_of(m_Subject.steps, [&](Vector2 step) {
        return Rect::Around(step, Vector2{1, 1} * Slot() * StepsCore).Overlaps(button);
    });
}

// The least that a view of that size must show: the larger it is, the more of the world lies under the buttons.
// The creature stands above the play button, or beside it.
Rect PuzzleFraming::LeastArea(EShown shown, float size, bool isCreatureAboveButton) const {
    const bool isWhole = shown == EShown::All;
    const float slot = Slot(), height = 2 * size;
    const Vector2 start = m_Subject.start, end = m_Subject.end, pile = m_Subject.pile;
    const float creature = end.x + TunerPuzzles::Instance()->dictationNpcPosOffset + BesideCreature;
    const float topRow = m_Buttons.TopRow() * height, leftColumn = m_Buttons.LeftColumnFromTop() * height;
    const float playButton = m_Buttons.PlayButton() * height;
    if (IsRiverPuzzleKind()) {
        const Vector2 last = m_Subject.lastStep + Vector2{AroundSlots, -AroundSlots} * slot;
        const float ears = creature - BesideCreature + BesideEars + m_Buttons.RightColumn() * height;
        return {{start.x - BesideBank - pile.x, isWhole ? start.y - playButton : last.y},
                {isWhole ? std::max(creature, ears) : last.x + playButton,
                 start.y + std::max(Figure * slot + topRow, pile.y + leftColumn)}};
    }
    const auto [low, high] = HeightsOfSteps();
    const bool isOnPillars = m_Subject.isOnPillars;
    const float ground = isWhole ? std::min(start.y, end.y) : end.y;
    const float bottom = std::min(ground - BelowGround * slot, low - (isOnPillars ? BelowPillar : BelowStep) * slot);
    const float highestOfPillars = low + RowsOfPillars * GridManager::Instance()->PuzzleSlotSizeVertical();
    const float steps = isOnPillars ? std::max(high, highestOfPillars) + slot / 2 : high + FreeBlocks * slot;
    const float top = std::max(steps + topRow, end.y + Figure * slot + m_Buttons.Hearts() * height);
    return {{isWhole ? start.x - BesideBird : m_Subject.firstStep.x - AroundSlots * slot,
             isCreatureAboveButton ? std::min(bottom, end.y - playButton) : bottom},
            {creature + (isCreatureAboveButton ? m_Buttons.RightColumn() * height : playButton),
             isWhole ? std::max(top, start.y + Figure * slot + leftColumn) : top}};
}

float PuzzleFraming::SizeForFingers() const {
    float shortest = 1;
    for (const float length : m_Subject.lengths) shortest = std::min(shortest, length);
    if (IsRiverPuzzleKind()) shortest *= Tuner::Instance()->RiverPuzzleSlotSizeMultiplier();
    return shortest * Slot() * static_cast<float>(Screen::Height()) / (2 * SmallestBlock * Screen::PixelsPerMillimetre());
}
