#pragma once

#include "game/core/camera/camera_swipe.h"

class HubSphere;

// Leaves the camera where it is, and turns the planet instead: by one island for each drag.
class HubCameraSwipe : public CameraSwipe {
public:
    float swipeTreshold = 0.0192f;  // the finger's way in units of the world, divided by the screen's dots per inch
    Ref<HubSphere> hubSphere;

protected:
    Routine DragToMove(Ref<Object> touch) override;
};
