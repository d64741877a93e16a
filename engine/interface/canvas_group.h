#pragma once

#include "engine/interface/widget.h"

// Fades and locks all that lies on and below its object.
class CanvasGroup : public Component {
public:
    float alpha = 1;            // multiplies down; at 0 nothing is drawn, but touches are still taken
    bool interactable = true;   // false: its controls do nothing, but still block what lies behind
    bool blocksTouches = true;  // false: touches pass through
};

// Shows its children, and lets them be touched, only inside its rectangle.
class RectMask : public Widget {
public:
    float lowerCorners = 0;  // their radius
};
