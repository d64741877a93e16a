/*
 * Shrinks the camera and its zoom limits to fit the area, then bounds the swipe by it and moves
 * the camera inside.
 */
#include "game/core/camera/camera_roaming.h"

#include "engine/drawing/camera.h"
#include "game/core/camera/camera_swipe.h"
#include "game/core/camera/camera_zoom.h"

COMPONENT(CameraRoaming, Component, min, max)

void CameraRoaming::OnStart() {
    const Rect area{min, max};
    Camera& camera = *Get<Camera>();
    // The tighter side decides: an area of 20 by 8 at aspect 2 gives min(8, 10) / 2 = 4.
    const float sizeThatFits = std::min(area.Height(), area.Width() / camera.Aspect()) / 2;
    camera.SetSize(std::min(camera.Size(), sizeThatFits));
    if (const auto zoom = Get<CameraZoom>()) {
        zoom->orthoSizeMax = std::min(zoom->orthoSizeMax, sizeThatFits);
        zoom->orthoSizeMin = std::min(zoom->orthoSizeMin, zoom->orthoSizeMax);
        zoom->EnablePlayerInput();
    }

    CameraSwipe& swipe = *Get<CameraSwipe>();
    swipe.SetScreenBoundsEdges(area);
    swipe.SetSwipeEnabled(true);
    // PositionInBounds reads the half extent, so that must first match the new size.
    swipe.RefreshDimensions();
    Owner().SetPositionXY(swipe.PositionInBounds());
}
