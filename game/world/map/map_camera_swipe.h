#pragma once

#include "game/core/camera/camera_swipe.h"

// A map's camera: it is dragged sideways and glides on, and stops dead at the map's ends. The landscape follows it by itself.
class MapCameraSwipe : public CameraSwipe {
public:
    void SetScreenBounds(float minX, float maxX, float minY, float maxY) override;  // x: limits of what is seen
    void FocusOnLevelButton(float x);                                               // jumps there
    bool CheckBounds() override;                                                    // true where it had to be put back

protected:
    void OnStart() override;
    void OnFrame() override {}
    Routine DragToMove(Ref<Object> touch) override;

private:
    void MoveByDelta();
};
