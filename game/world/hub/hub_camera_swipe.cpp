/*
 * Follows one touch from frame to frame until it has moved far enough sideways, then turns the
 * sphere once and ends. Further movement of the same drag has no effect, as the routine is over.
 */
#include "game/world/hub/hub_camera_swipe.h"

#include "game/core/context/tuner.h"
#include "game/core/input/puzzle_screen_touch.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_sphere.h"

COMPONENT(HubCameraSwipe, CameraSwipe, swipeTreshold, hubSphere)

Routine HubCameraSwipe::DragToMove(Ref<Object> touch) {
    // At 400 dots per inch the default threshold gives 0.0192 * 400 = 7.68 units.
    const float startX = touch->Position().x, longEnough = swipeTreshold * Tuner::Instance()->GetScreenDPI();
    float total = 0;
    while (std::abs(total) < longEnough) {
        co_await EndOfFrame();
        // Checked after each wait, because the touch may have been released or destroyed
        // meanwhile.
        if (!m_IsDragging || !touch || !touch->Get<PuzzleScreenTouch>()->IsOn()) co_return;
        total = touch->Position().x - startX;
    }
    if (CanvasHubManager::IsGameUiActive()) co_return;  // another finger has opened something
    if (total < 0) co_return hubSphere->OnSwipeLeft();
    hubSphere->OnSwipeRight();
}
