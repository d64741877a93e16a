/*
 * Each accepted click flips one remembered state, reports it to analytics and starts the matching
 * camera zoom onto the river or back out.
 */
#include "game/puzzle/screen/button_puzzle_enable_zoom.h"

#include "game/analytics/analytics_manager.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"
#include "game/puzzle/screen/puzzle_camera_zoom.h"

COMPONENT(ButtonPuzzleEnableZoom, CoveredButton, (void())OnClick)

void ButtonPuzzleEnableZoom::OnClick(bool isFastZoom) {
    if (ShowingKeyboard()) return;  // the button is sliding away, and the river would come to lie under the keys
    PuzzleCameraZoom& zoom = PuzzleCameraHandler::Instance()->GetPuzzleCameraZoom();
    // Flipped only after the keyboard check, so a refused click doesn't put the state out of step
    // with the view. It starts as false, so the first click zooms in.
    m_IsToggleZoomIn = !m_IsToggleZoomIn;
    if (m_IsToggleZoomIn) {
        AnalyticsManager::Instance()->SendPuzzleZoomInEvent();
        zoom.ShowZoomInRiver(isFastZoom);
    } else {
        AnalyticsManager::Instance()->SendPuzzleZoomOutEvent();
        zoom.ShowZoomOutRiver(isFastZoom);
    }
}
