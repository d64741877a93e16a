/*
 * Tells a tap on a zoom button from a hold. Press notes the time and stops swiping; while the
 * finger stays down past zoomTapTimeMax, OnFrame zooms a step in every frame. A release gives
 * swiping back and, if it was only a tap, shows the info bubble. Clear ends a press early, for
 * instance when the button stops being usable.
 */
#include "game/puzzle/screen/button_puzzle_zoom.h"

#include "game/core/input/press_helpers.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"

COMPONENT(ButtonPuzzleZoom, CoveredButton, isZoomIn, checkHoldDown)

namespace {
double Now() { return Time::ToSeconds(Time::RealUnits()); }
}  // namespace

void ButtonPuzzleZoom::OnFrame() {
    const bool isHeld = checkHoldDown->IsHeldDown();
    // A release still gets past this line, because the start time is kept until the release has
    // been handled.
    if (!isHeld && !m_ZoomTapTimeStart) return;
    if (!IsUsable()) return Clear();
    // A second finger suspends the press but doesn't end it. The start time stays, so the wait
    // counts towards a hold.
    if (PuzzleScreenController::Instance()->GetWorldInput().IsMultiTouch()) return;
    if (!m_ZoomTapTimeStart) return Press();

    PuzzleZoomParentController& controls = *PuzzleZoomParentController::Instance();
    PuzzleCameraHandler& camera = *PuzzleCameraHandler::Instance();
    // Worked out before the reset below, which empties the start time. With a limit of 0.3
    // seconds, 0.2 is a tap and 0.5 a hold.
    const bool isTap = Now() - *m_ZoomTapTimeStart <= controls.zoomTapTimeMax;
    if (!isHeld) {
        m_ZoomTapTimeStart.reset();
        camera.EnablePlayerSwipe();
        if (isTap) controls.EnableInfoBubble(true);
    } else if (!isTap) {
        controls.HideInfoBubbles();
        if (isZoomIn) return camera.GetPuzzleCameraZoom().PressHoldZoomIn();
        camera.GetPuzzleCameraZoom().PressHoldZoomOut();
    }
}

void ButtonPuzzleZoom::Press() {
    const auto puzzle = PuzzleBaseController::Instance();
    // At the end of a puzzle, bubbles that are still open go away as soon as the button is
    // pressed.
    if (puzzle && puzzle->IsPuzzleEndScenario()) PuzzleInfoBubbleManager::Instance()->HideBubbles();
    PuzzleCameraHandler::Instance()->DisablePlayerSwipe();
    m_ZoomTapTimeStart = Now();
}

// A second finger may have ended the press, and the view must be free again for a drag.
void ButtonPuzzleZoom::Clear() {
    checkHoldDown->OnRelease();
    // Read and emptied in one step, so a Clear without a press under way doesn't touch the
    // swiping.
    const bool wasPressed = std::exchange(m_ZoomTapTimeStart, std::nullopt).has_value();
    // While the puzzle takes no input, swiping stays off even though the press is over.
    if (wasPressed && PuzzleScreenController::Instance()->IsPuzzleInputEnabled())
        PuzzleCameraHandler::Instance()->EnablePlayerSwipe();
}
