#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

class RectTransform;

// Fits the height of a screen's top bar to the screen's shape, once.
class HudScreenTopCenter : public Component {
public:
    PerAspect<float> scale{0.97f, 0.98f, 0.98f, 0.9f, 0.85f};

protected:
    void OnStart() override;
};

// The same for a stretched bar, which first takes the room between its left neighbour and the right edge.
class HudScreenTopRight : public HudScreenTopCenter {
public:
    Ref<RectTransform> leftSideObject;
    float offsetRight = 35;

    HudScreenTopRight() { scale = {1, 1, 1, 1, 1}; }

protected:
    void OnStart() override;
};
