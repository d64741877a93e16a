// How a PuzzleBaseController frames its puzzle with the camera.

#include <algorithm>
#include <numeric>

#include "engine/device/screen.h"
#include "engine/interface/canvas.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/util/resolution_utils.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_close_up.h"
#include "game/puzzle/screen/puzzle_colliders.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"

namespace {
// Works out how large the camera's view must be and where it stands, so that the puzzle and the
// buttons around it fit. InitPuzzleCamera picks a size for the puzzle kind, lets
// FindDefaultCameraStartPosition enlarge and centre it, and hands the ends of the camera's path to
// the handler. SetCameraDefaultZoomLimits compares that size with m_PuzzleIntroZoomInSize, so it
// has to run after InitPuzzleCamera. A long melody gets its scrolling view there, and
// ShowCameraZoomIntro then acts on the flag it leaves. Sizes are half the height of the view, in
// world units.
constexpr float ChordSizeFactor = 1.07f, IntervalSizeFactor = 0.93f, IntervalBoxAddition = 0.8f;
constexpr float IntervalPhoneFactor = 1.09f;  // the words over the mole leave the interval's name free
constexpr float SingleStepSize = 4.25f, SingleStepBoxSize = 5.2f;
constexpr float ScrollingPillarOffsetFactor = 1.3f;
constexpr float FreeBlocksAboveSteps = 1.4f;  // slots, to the top of their lowest row

bool IsBoxScreen() { return ResolutionUtils::GetScreenAspectType() == EScreenAspectType::Box; }

// The room that a row of buttons takes in the world, at that size of the camera.
float ButtonMargin(float size) {
    // The margin depends on the size, so a caller that changes the size must ask again.
    return CameraUtils::GetWorldSpaceUnits(size, PuzzlePauseMenuController::Instance()->pauseButtonAreaPixels,
                                           Tuner::Instance()->pixelToWorldUnitScreenHeight.Current());
}

// The play button stands below the musician, and on a phone it is larger. A line of steps has no height to spare for that.
float PlayButtonMargin(float size) {
    const Canvas& buttons = *PuzzlePauseMenuController::Instance()->Owner().GetInParents<Canvas>();
    return ButtonMargin(size) * (Screen::IsPhone() && IsRiverPuzzleKind() ? buttons.phoneScale : 1);
}
}  // namespace

void PuzzleBaseController::InitPuzzleCamera() {
    // The size for the intro is settled first and kept in the member. A long melody replaces the
    // tuned value with one enlarged to fit its heights, and a close view, where there is one,
    // overrides both with half its height.
    m_PuzzleIntroZoomInSize = TunerPuzzles::Instance()->CameraPuzzleIntroZoomIn();
    if (IsValidMelodySolutionForIntroZoomIn())
        m_PuzzleIntroZoomInSize = FindDefaultCameraStartPosition(m_PuzzleIntroZoomInSize, true).size;
    if (const auto close = CloseView(m_PuzzleIntroZoomInSize, false)) m_PuzzleIntroZoomInSize = close->Height() / 2;
    const Framing framing = FindDefaultCameraStartPosition(FindDefaultCameraZoomValue(), true);
    m_PuzzleCameraHandler->SetCameraSize(framing.size);
    // The creature stands beyond the end of a line of steps, and must keep clear of the buttons on the right.
    const float beyondEnd =
        IsPuzzleKind(ELevelType::Interval, ELevelType::Chord) ? 0 : TunerPuzzles::Instance()->dictationNpcPosOffset;
    // The middle lies between the outer edge of the pile before the start and the far end. With a
    // start at -8, a pile of 2, an end at 10 and 2 beyond it, that is (-8 - 2 + 10 + 2) / 2 = 1.
    const float middle = (StartPosition().x - PileBeforeStart().x + EndPosition().x + beyondEnd) / 2;
    m_PuzzleCameraHandler->Owner().SetPositionXY({middle, framing.centerY});
    CloseInForFingers();
    // This must come before SetPuzzleCameraDefaultPosition, which keeps the x set here and
    // replaces the y with that of the camera's start.
    m_PuzzleCameraHandler->SetCameraEndPos(EndPosition());
    SetPuzzleCameraDefaultPosition();
}

float PuzzleBaseController::FindDefaultCameraZoomValue() {
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    if (IsPuzzleKind(ELevelType::Chord)) {
        // Chord and Interval change the handler's size on the way to their result;
        // InitPuzzleCamera sets the final size afterwards.
        m_PuzzleCameraHandler->SetOrthoSize(tuner.CameraDefaultSizeChord());
        return m_PuzzleCameraHandler->GetCameraSize(ChordSizeFactor, 0);
    }
    if (IsPuzzleKind(ELevelType::Interval)) {
        m_PuzzleCameraHandler->SetOrthoSize(tuner.CameraDefaultSizeInterval());
        return m_PuzzleCameraHandler->GetCameraSize(Screen::IsPhone() ? IntervalPhoneFactor : IntervalSizeFactor,
                                                    IntervalBoxAddition);
    }

    // The width to show runs from the pile before the start to the end platform. The lower limits
    // below keep a short line from filling the screen.
    const float size =
        GetCameraZoomValue(EndPosition().x - StartPosition().x + PileBeforeStart().x) + tuner.CameraDefaultSizeOffset();
    if (IsPuzzleKind(ELevelType::Compose)) return std::max(size, tuner.CameraMinSizePhrasePuzzle());
    if (IsRiverPuzzleKind()) {
        // Blocks that are not yet active count as still to fall, and empty entries are skipped.
        // With 9 of them and a minimum of 6, the crowd is 3 and the view grows by three times the
        // extra value; at 6 or fewer it does not grow.
        const int toFall = std::ranges::count_if(m_NoteObjects, [](const Object* block) { return block && !block->IsActive(); });
        const int crowd = std::max(toFall - tuner.cameraExtraSizeOffsetRhythmBlocksMin, 0);
        return std::max(size + crowd * tuner.CameraExtraSizeOffsetRhythmBlocksValue(), tuner.CameraMinSizeRhythmPuzzle());
    }
    // A single step has a fixed size and passes by the limits below, which would otherwise decide
    // for so short a line.
    if (m_SolutionNotes.size() == 1) return IsBoxScreen() ? SingleStepBoxSize : SingleStepSize;
    const bool isPillarMelody = IsPuzzleKind(ELevelType::Melody) && !m_PillarControllers.empty();
    return std::max({size, tuner.CameraMinSizeMelodyPuzzle(), isPillarMelody ? tuner.CameraMinSizeMelodyPillars() : 0});
}

// From the lowest that must be seen up to the top of the room for the free blocks.
PuzzleBaseController::Heights PuzzleBaseController::HeightsToShow() const {
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    const float slot = GridManager::Instance()->slotSize, start = StartPosition().y;
    if (IsRiverPuzzleKind()) {
        return {.bottom = start - slot * tuner.cameraBottomOffsetNoteSlotsRiver,
                .top = start + slot * tuner.cameraTopOffsetGridSlotSizeRiver,
                .freeBlocks = start};
    }
    const auto height = [](const Object* step) { return step->Position().y; };
    // There must be at least one step and none may be null, since minmax needs an element and the
    // projection reads each position.
    const auto [lowest, highest] = std::ranges::minmax(m_SongNoteStepObjects, {}, height);
    // Without pillars, half a slot is added to reach the step's upper edge. For a slot of 1 and a
    // highest step at 3, highestTop is 3.5 and the free blocks need room up to 3.5 + 1.4 = 4.9.
    const float highestTop = height(highest) + (m_PillarControllers.empty() ? slot / 2 : 0);
    const float room = slot * tuner.cameraTopOffsetGridSlotSizeMelody + (IsPuzzleKind(ELevelType::Compose) ? slot / 2 : 0);
    return {.bottom = height(lowest) - slot / 2 - slot * tuner.cameraBottomOffsetNoteSlotsMelody,
            .top = std::max({highestTop, start, EndPosition().y}) + room,
            .freeBlocks = highestTop + slot * FreeBlocksAboveSteps};
}

PuzzleBaseController::Framing PuzzleBaseController::FindDefaultCameraStartPosition(float size,
                                                                                   bool isRecalculateZoomValue) const {
    const float lowerPlatform = std::min(StartPosition().y, EndPosition().y);
    // Interval and Chord return the size unchanged, whatever the flag says. Adding the size to the
    // wanted lower edge gives the centre.
    if (IsPuzzleKind(ELevelType::Interval)) return {size, lowerPlatform - ButtonMargin(size) + size};
    if (IsPuzzleKind(ELevelType::Chord)) return {size, PuzzleColliders::Instance()->cameraBottomPos->Position().y + size};

    const Heights heights = HeightsToShow();
    // Both lambdas hold size by reference, so the button margins are worked out anew each time the
    // loop enlarges the view.
    const auto bottom = [&] { return std::min(lowerPlatform - PlayButtonMargin(size), heights.bottom); };
    const auto top = [&] { return std::max(heights.top, heights.freeBlocks + ButtonMargin(size)); };
    // The lower edge stays at bottom() and the view grows upwards until it reaches top(). With
    // margins left aside, a bottom of -3, a top of 9, a size of 5 and an increment of 0.5, it
    // stops at 6, centred at 3. The increment must be positive for the loop to end. Without the
    // flag the size is kept, even if the top is cut off.
    while (isRecalculateZoomValue && bottom() + 2 * size < top())
        size += TunerPuzzles::Instance()->cameraDefaultSizeSearchIncrement;
    return {size, bottom() + size};
}

void PuzzleBaseController::SetPuzzleCameraDefaultPosition() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    const EWorldType world = GameController::Instance()->currentWorldType;
    // These shifts are relative to where the camera stands, so calling this twice for an Interval
    // or Chord puzzle would shift it twice. They come before the start position is read, so that
    // it includes them.
    if (IsPuzzleKind(ELevelType::Interval))
        camera.Owner().Translate({TunerPuzzles::Instance()->GetCameraIntervalOffsetX(world), 0});
    if (IsPuzzleKind(ELevelType::Chord)) camera.Owner().Translate({TunerPuzzles::Instance()->GetCameraChordOffsetX(world), 0});
    camera.SetSwipeScreenBounds();
    camera.SetCameraStartPos(camera.Owner().Position().XY());
    // The end is put level with the start; SetCameraDefaultZoomLimits later tilts the path if the
    // platforms differ in height.
    camera.SetCameraEndPos({camera.CameraEndPos().x, camera.CameraStartPosY()});
}

void PuzzleBaseController::SetPillarPuzzleCameraPosition() {
    // SetScrollingView has already added its own pillar offset and set both ends of the path,
    // which the call below would overwrite.
    if (m_IsScrollingPuzzle) return;
    m_PuzzleCameraHandler->Owner().Translate({0, TunerPuzzles::Instance()->PillarsCameraOffsetPosY()});
    SetPuzzleCameraDefaultPosition();
}

// ---- A long melody is first shown whole, and then played from its left end

bool PuzzleBaseController::IsValidMelodySolutionForIntroZoomIn() const {
    const auto& lengths = m_SolutionNoteLengthMultiplier;
    // The 0.f keeps the sum in floats: with an int, two halves would each be cut to 0. Lengths of
    // 1, 1, 0.5, 0.5 and 2 make 5 beats, which is enough when the tuned limit is 4 but not when it
    // is 5.
    const int beats = RoundToInt(std::accumulate(lengths.begin(), lengths.end(), 0.f));
    return IsPuzzleKind(ELevelType::Melody) && beats > TunerPuzzles::Instance()->MinFourNotesForIntroZoom();
}

void PuzzleBaseController::SetCameraDefaultZoomLimits() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    // Zooming in makes sense only if the whole view is larger than the intro's size; a long melody
    // that already fits keeps its ordinary view.
    m_IsPuzzleStartZoomIn = IsValidMelodySolutionForIntroZoomIn() && camera.CameraOrthographicSize() > m_PuzzleIntroZoomInSize;
    if (m_IsPuzzleStartZoomIn) {
        SetScrollingView();
    } else {
        // The camera's path climbs or falls as much as the end platform does relative to the
        // start, unless the direction is straight.
        const float rise = m_EndGroundTransform->Position().y - m_StartGroundTransform->Position().y;
        camera.SetCameraEndPos(
            {camera.CameraEndPos().x, camera.CameraStartPosY() + (m_Direction == Direction::straight ? 0 : rise)});
    }
    camera.EnablePuzzleCameraInput();
}

void PuzzleBaseController::SetScrollingView() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    const GridManager& grid = *GridManager::Instance();
    // The size is kept here, since the view is meant to scroll instead of showing the whole
    // melody.
    Framing view = FindDefaultCameraStartPosition(m_PuzzleIntroZoomInSize, false);
    if (const auto close = CloseView(view.size, false)) view.centerY = close->Center().y;
    if (!m_PillarControllers.empty())
        view.centerY += TunerPuzzles::Instance()->PillarsCameraOffsetPosY() * ScrollingPillarOffsetFactor;
    const float halfWidth = view.size * Screen::Aspect();
    camera.GetPuzzleCameraZoom().SetDefaultZoomValue(view.size);
    // The centre stops half a view short of each border, so that the edges of the view meet the
    // borders. With borders at -10 and 30, a size of 5 and an aspect of 2, it travels from 0 to
    // 20.
    camera.SetCameraStartPos({grid.GetBorderValue(EScreenBorder::Left) + halfWidth, view.centerY});
    camera.SetCameraEndPos({grid.GetBorderValue(EScreenBorder::Right) - halfWidth, view.centerY});
    camera.Get<PuzzleCloseUp>()->SetViews({});
    m_IsScrollingPuzzle = true;
}

void PuzzleBaseController::ShowCameraZoomIntro() {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    PuzzleCameraZoom& zoom = camera.GetPuzzleCameraZoom();
    camera.SetPuzzleIntroZoomEnabled(m_IsPuzzleStartZoomIn);
    // The flag is read and cleared in one step, so a later call takes the ordinary path. The
    // handler must be told of it before this.
    if (std::exchange(m_IsPuzzleStartZoomIn, false)) {
        return zoom.ShowIntroZoom(*this, camera.CameraStartPos().XY(), Tuner::Instance()->puzzleZoomIntroDuration,
                                  m_DictationPos.x);
    }
    zoom.SetDefaultPuzzleCameraPosition(camera.Owner().Position());
    m_Avatar->OnPuzzleStarted();
}

// ---- For the others

void PuzzleBaseController::EnablePlayerCameraInput(bool isEnabled) {
    // Once the puzzle is solved or cleared, requests to enable and to disable are both ignored,
    // except during the end scenario.
    if (!m_PuzzleCameraHandler || (!m_IsPuzzleEndScenario && (m_IsPuzzleSolved || m_IsPuzzleCleared))) return;
    if (isEnabled) {
        m_PuzzleCameraHandler->EnablePlayerInput();
    } else {
        m_PuzzleCameraHandler->DisablePlayerInput();
    }
}

void PuzzleBaseController::ShowDefaultZoom(bool enableInputAfterDone, std::optional<float> duration) {
    PuzzleCameraHandler& camera = *m_PuzzleCameraHandler;
    camera.GetPuzzleCameraZoom().ShowDefaultZoomToTarget(camera.CameraStartPos().XY(), duration, enableInputAfterDone);
}

void PuzzleBaseController::ShowPuzzleOutroZoom(Vector2 position, float duration) {
    m_PuzzleCameraHandler->GetPuzzleCameraZoom().ShowPuzzleOutroZoom(position, duration);
}

// Turns a width into a size: the view is 2 * size high and that times the aspect wide. A width of
// 32 at an aspect of 2 gives 8.
float PuzzleBaseController::GetCameraZoomValue(float viewWidth) { return viewWidth / (2 * Screen::Aspect()); }
