#pragma once

#include "engine/objects/component.h"

// A layer of scenery that its camera's controller shifts sideways, for depth.
class ScrollingLayer : public Component {
public:
    float scrollingSpeed = 1;  // its share of each shift

    void SetTotalOffset(float offset);  // from where it stood at the first shift
    void AddScrolling(float delta);

private:
    std::optional<float> m_StartingX;
};
