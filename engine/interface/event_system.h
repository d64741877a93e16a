#pragma once

#include "engine/interface/pointer_event.h"

// Hands touches to the pointer hooks: of the foremost rectangle that blocks touches, else of a collider in the world.
// The hooks are looked for on that object, then on its ancestors. Each finger has a gesture of its own.
// While this component is off or its object inactive, the whole interface is locked, and held fingers are let go without a
// click. Where there is none at all, its defaults hold.
class EventSystem : public SingletonComponent<EventSystem> {
public:
    static constexpr float DefaultDragThreshold = 10;

    float dragThreshold = DefaultDragThreshold;  // pixels at 160 dpi or less; more on denser screens
    LayerMask worldLayers = LayerMask::All();

    static bool IsLocked();
    static bool BeganOnInterface(int finger);         // also in the frame in which it ends, and while locked
    static Object* RectangleAt(Vector2 screenPoint);  // the foremost that blocks touches there

    static void Update();  // the engine's call, once a frame
};
