/*
 * Finds what a finger on the map touches, trying the signposts before the buttons, and drops taps
 * once a scene switch has been requested.
 */
#include "game/world/map/world_map_input.h"

#include "game/core/scenes/gui_controller.h"

COMPONENT(WorldMapInput, BasicInput, signPostMask)

Object* WorldMapInput::PressedAt(Vector2 point) const {
    Object* signpost = CastHit(point, signPostMask);
    return signpost ? signpost : CastHit(point, buttonDownMask);
}

Object* WorldMapInput::TappedAt(Vector2 point) const {
    return GUIController::Instance()->IsSwitchRequested() ? nullptr : PressedAt(point);
}
