#pragma once

#include "engine/interface/pointer_event.h"

// Hands touches to the pointer hooks: of the foremost rectangle that blocks touches, else of a collider in the world.
// The hooks are looked for on that object, then on its ancestors; where none has any, a control within 2 mm gets the touch.
// Each finger has a gesture of its own.
// What a tap has brought to its place, or uncovered there, takes no press before 0.4 s have passed there without a finger.
// While this component is off or its object inactive, the whole interface is locked, and held fingers are let go without a
// click. Where there is none at all, its defaults hold.
class EventSystem : public SingletonComponent<EventSystem> {
public:
    static constexpr float DefaultDragThreshold = 10;

    float dragThreshold = DefaultDragThreshold;  // pixels at 160 dpi or less; more on denser screens
    LayerMask worldLayers = LayerMask::All();

    static bool IsLocked();
    static bool BeganOnInterface(int finger);  // also in the frame in which it ends, and while locked
    static bool IsHasty(int finger);           // it came too soon after a tap, and may drag but press nothing
    static void TurnPage();  // the same controls show something new: under a tap they wait like what it has brought
    static Object* RectangleAt(Vector2 screenPoint);  // the foremost that blocks touches there
    static Object* PressedAt(Vector2 screenPoint);    // what a finger that comes down there would press, or none

    static void Update();  // the engine's call, once a frame
};

// A component that reads the world's touches itself. Those that it wants don't go to a control beside them.
class WorldTouchReader {
public:
    virtual bool WantsTouchAt(Vector2 screenPoint) = 0;

protected:
    ~WorldTouchReader() = default;
};
