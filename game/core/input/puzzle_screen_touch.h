#pragma once

#include "engine/objects/component.h"

enum class EWorldTouchType { Normal, Zoom };

// On the pooled object that follows one finger through the world. It is on exactly while that finger is down.
class PuzzleScreenTouch : public Component {
public:
    EWorldTouchType touchType = EWorldTouchType::Normal;
    Ref<Object> heldObject;  // is sent "Drop" when the touch ends, however it ends
    bool isHoldingObject = false;
    bool isHasty = false;  // it came on what the tap before has just uncovered: it may sound and drag, but opens nothing

protected:
    void OnDisable() override;
};
