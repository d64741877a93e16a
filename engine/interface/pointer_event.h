#pragma once

#include "engine/objects/component.h"

class Camera;

// What the pointer hooks are told: down → begin drag → drag → up → click or end drag.
struct PointerEvent {
    int finger = 0;
    Vector2 position, pressPosition;  // pixels from the lower left corner of the screen
    Vector2 delta;                    // since the frame before
    Ref<Object> touched;              // the rectangle or collider on which the finger came down
    Ref<Camera> camera;               // through which that is seen; none for a canvas without one
    bool isDragging = false;

    Vector2 ToWorld(Vector2 screenPoint) const;
    Vector2 WorldPosition() const { return ToWorld(position); }
    Vector2 PositionIn(const Object& object) const;  // in its local space
};

// Pointer hooks for binding in data. Two classes, because whatever has drag hooks takes drags away from a list around it.
class PressEvents : public Component {
public:
    Event<PointerEvent> onDown, onUp, onClick;

protected:
    void OnPointerDown(const PointerEvent& event) override { onDown.Raise(event); }
    void OnPointerUp(const PointerEvent& event) override { onUp.Raise(event); }
    void OnPointerClick(const PointerEvent& event) override { onClick.Raise(event); }
};

class DragEvents : public Component {
public:
    Event<PointerEvent> onBegin, onDrag, onEnd;

protected:
    void OnBeginDrag(const PointerEvent& event) override { onBegin.Raise(event); }
    void OnDrag(const PointerEvent& event) override { onDrag.Raise(event); }
    void OnEndDrag(const PointerEvent& event) override { onEnd.Raise(event); }
};
