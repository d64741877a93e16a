/*
 * Lets go of whatever a finger held once its touch is switched off.
 */
#include "game/core/input/puzzle_screen_touch.h"

ENUM(EWorldTouchType, Normal, Zoom)
COMPONENT(PuzzleScreenTouch, Component)

void PuzzleScreenTouch::OnDisable() {
    isHoldingObject = false;
    // Emptied before the send, so that a listener already finds nothing held here.
    if (const Ref<Object> held = std::exchange(heldObject, nullptr)) held->Send("Drop");
}
