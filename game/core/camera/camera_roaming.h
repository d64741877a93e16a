#pragma once

#include "engine/objects/component.h"

// Gives the player the swipe and the zoom of its object from the start, within a rectangle of the world.
class CameraRoaming : public Component {
public:
    Vector2 min, max;  // of what may be seen

protected:
    void OnStart() override;
};
