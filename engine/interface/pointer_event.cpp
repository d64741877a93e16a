/*
 * Converts an event's screen points through its camera to world and local space, at the object's
 * own depth, and registers the components that raise pointer hooks as events.
 */
#include "engine/interface/pointer_event.h"

#include "engine/drawing/camera.h"
#include "engine/interface/canvas.h"

COMPONENT(PressEvents, Component, onDown, onUp, onClick)
COMPONENT(DragEvents, Component, onBegin, onDrag, onEnd)

Vector2 PointerEvent::ToWorld(Vector2 screenPoint) const { return Canvas::ScreenToWorld(camera, screenPoint); }

Vector2 PointerEvent::PositionIn(const Object& object) const {
    return object.ToLocal({WorldPosition(), object.Position().z}).XY();
}
