/*
 * Works out target, size and duration for the camera's automatic zooms, limits the zoom by held
 * buttons, and derives the drag's side bounds from the puzzle's ends. The intro runs as a routine
 * that waits, zooms, sets the bounds and then lets the bird start. It also notes the resting
 * position from which the river's zooms are counted, so they need the intro or
 * SetDefaultPuzzleCameraPosition first. A size is half the view's height throughout.
 */
#include "game/puzzle/screen/puzzle_camera_zoom.h"

#include "engine/drawing/camera.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_close_up.h"
#include "game/puzzle/screen/puzzle_colliders.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"

COMPONENT(PuzzleCameraZoom, CameraZoom)

namespace {
constexpr float SameSize = 0.01f, SamePlace = 0.15f;
constexpr float IntroDelay = 0.25f, OutroSize = 4;
constexpr float SlotsLeftOfStart = 1.8f, SlotsRightOfCreature = 2.5f;
constexpr float RiverBottomShare = 0.9f;  // of the way down to the view's lower edge

float RiverZoomDuration(bool isFast) { return Tuner::Instance()->puzzleZoomRiverDuration * (isFast ? 0.5f : 1); }
}  // namespace

void PuzzleCameraZoom::OnStart() {
    CameraZoom::OnStart();
    // Read once: a later change of the tempo does not alter the duration that
    // ShowDefaultZoomToTarget falls back on.
    m_BeatsPerMinute = GameController::Instance()->currentPuzzleTempo;
}

void PuzzleCameraZoom::PressHoldZoomChangeValue(float offset) {
    float size = std::min(std::max(m_MyCamera->Size() + offset, orthoSizeMin), orthoSizeMax);
    if (const auto puzzle = PuzzleBaseController::Instance()) {
        const float closest = TunerPuzzles::Instance()->GetCameraMinZoomSizeMelody(puzzle->PuzzleMinNoteLengthMultiplier());
        // With a closest size of 4, a step of -1 from 4.5 stops at 4. A view already at 3 stays at
        // 3 and is not pushed out to 4.
        size = std::max(size, std::min(closest, m_MyCamera->Size()));  // a phone's view may be closer by itself
    }
    m_MyCamera->SetSize(std::min(size, DefaultZoomValue()));
}

bool PuzzleCameraZoom::IsCurrentlyZoomDifference() const { return std::abs(m_MyCamera->Size() - DefaultZoomValue()) >= SameSize; }

// ---- By itself

void PuzzleCameraZoom::ShowIntroZoom(PuzzleBaseController& builder, Vector2 target, float duration, float dictationPosX) {
    SetPlayerInput(false);
    m_CameraSwipeInput->SetSwipeEnabled(false);
    // RightBound reads this at the end of the intro and after later zooms that renew the bounds,
    // so it is stored before the routine begins.
    m_DictationPosX = dictationPosX;
    // Ends an intro that still waits or zooms, or both would reach the end and start the bird
    // twice.
    m_IntroZoom.Stop();
    m_IntroZoom = IntroZoom(&builder, target, duration);
}

// Another zoom may replace this one's movement, but never its end: without that the puzzle would not start.
Routine PuzzleCameraZoom::IntroZoom(Ref<PuzzleBaseController> builder, Vector2 target, float duration) {
    co_await Seconds(IntroDelay);
    // The puzzle may have gone during the delay; the same is asked again after the zoom.
    if (!builder) co_return;
    SetAutoZoom({.target = target, .size = DefaultZoomValue(), .duration = duration, .enableInputAfterDone = true});
    while (IsAutoZooming() && builder) co_await Frame();  // not a step: the old bounds would pull at the camera meanwhile
    if (!builder) co_return;

    PuzzleCameraHandler& handler = *Get<PuzzleCameraHandler>();
    // Top and bottom come from the camera's present height, so they are set only when the zoom is
    // over.
    handler.SetSwipeScreenBoundsTop();
    handler.SetSwipeScreenBoundsBottom();
    handler.SetSwipeScreenBoundsEdgeRight(RightBound());
    // The place of the default view: RiverView measures its lower edge from here, and
    // ShowZoomOutRiver returns here.
    m_DefaultPuzzleCameraPosition = Owner().Position();
    if (const auto bird = BirdieBaseController::Instance()) bird->OnPuzzleStarted();
}

void PuzzleCameraZoom::ShowDefaultZoomToTarget(Vector2 target, std::optional<float> duration, bool enableInputAfterDone) {
    // Nothing to do if the camera rests there already; input then stays as it is. A running zoom
    // is replaced even if the view fits at this moment, since it would carry the camera away
    // again.
    if (!IsAutoZooming() && !IsCurrentlyZoomDifference() && Distance(Owner().Position().XY(), target) <= SamePlace) return;
    SetAutoZoom({.target = target,
                 .size = DefaultZoomValue(),
                 .duration = duration.value_or(DivideOrZero(60, m_BeatsPerMinute)),
                 .enableInputAfterDone = enableInputAfterDone});
}

void PuzzleCameraZoom::ShowPuzzleOutroZoom(Vector2 target, float duration) {
    // Only ever closes in: a size of 6 goes to 4, while 3 stays 3.
    SetAutoZoom({.target = target, .size = std::min(OutroSize, m_MyCamera->Size()), .duration = duration});
}

void PuzzleCameraZoom::ShowPuzzleZoom(AutoZoom zoom) {
    Get<PuzzleCameraHandler>()->DisablePlayerInput();
    // Set here whatever the caller passed; the other values of the zoom are kept.
    zoom.isUpdateBoundsAfterDone = true;
    SetAutoZoom(zoom);
}

// Counted from the default view, so that it also arrives when it interrupts the way back.
Rect PuzzleCameraZoom::RiverView() const {
    // A close-up given for the work at this puzzle goes before the view computed below.
    if (const auto& atWork = Get<PuzzleCloseUp>()->AtWork()) return *atWork;
    const float size = std::min(Tuner::Instance()->puzzleZoomRiverValue, DefaultZoomValue());
    const float left = PuzzleColliders::Instance()->leftBorderCollider->Position().x;
    // With the default view at height 0 and a size of 5, the lower edge lies at -4.5, a little
    // above that view's own edge at -5.
    const float bottom = m_DefaultPuzzleCameraPosition.y - RiverBottomShare * DefaultZoomValue();
    // From the lower left corner: a size of 3 with an aspect of 2 gives a view 12 wide and 6 high.
    return {{left, bottom}, Vector2{left, bottom} + Vector2{m_MyCamera->Aspect(), 1} * 2 * size};
}

void PuzzleCameraZoom::ShowZoomInRiver(bool isFastZoom) {
    const Tuner& tuner = *Tuner::Instance();
    const Rect view = RiverView();
    // The middle and half the height turn the rectangle back into a camera position and size,
    // whichever way RiverView got it.
    SetAutoZoom({.target = view.Center(),
                 .size = view.Height() / 2,
                 .duration = RiverZoomDuration(isFastZoom),
                 .curve = &tuner.puzzleAutoZoomCurve,
                 .enableInputAfterDone = true});
}

void PuzzleCameraZoom::ShowZoomOutRiver(bool isFastZoom) {
    ShowDefaultZoomToTarget(m_DefaultPuzzleCameraPosition.XY(), RiverZoomDuration(isFastZoom), true);
}

void PuzzleCameraZoom::UpdateBoundsAfterZoom() {
    CameraZoom::UpdateBoundsAfterZoom();
    // LeftBound reads the puzzle's start position, so without a puzzle the side bounds stay as the
    // base class left them.
    if (!PuzzleBaseController::Instance()) return;
    m_CameraSwipeInput->SetScreenBoundsEdgeLeft(LeftBound());
    m_CameraSwipeInput->SetScreenBoundsEdgeRight(RightBound());
}

float PuzzleCameraZoom::LeftBound() const {
    // With the start at 0 and slots 1 wide this gives -1.8, but a view that reaches to -6 makes it
    // -6. The bound thus never lies inside what is already shown.
    const float start = PuzzleBaseController::Instance()->StartPosition().x;
    const float left = std::min(start - SlotsLeftOfStart * GridManager::Instance()->slotSize, m_MyCamera->View().min.x);
    // A river's blocks wait on the bank up to the border, wherever the edge of a resized window is by now.
    return IsRiverPuzzleKind() ? std::min(left, PuzzleColliders::Instance()->leftBorderCollider->Position().x) : left;
}

float PuzzleCameraZoom::RightBound() const {
    // The mirror of the left side: a dictation position of 30 with slots 1 wide gives 32.5, and a
    // view that reaches to 35 gives 35.
    return std::max(m_DictationPosX + SlotsRightOfCreature * GridManager::Instance()->slotSize, m_MyCamera->View().max.x);
}
