#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

class Renderer;

// What stands lower is drawn in front: its object's position must be at its feet. It shifts the orders of the sprites on
// and below it; a SortingGroup counts as one of them.
class YCorrespondsToSpriteDrawOrder : public Component {
public:
    int activationFrames = 4;    // in which its owner may still place it and choose its parts
    int depthStep = 20;          // orders for a tenth of a unit
    bool isAutoDisable = false;  // for what never moves: sorted once

    void UpdateDepth();

protected:
    void OnLateFrame() override;

private:
    struct Part {
        Ref<Renderer> renderer;
        int startOrder;
    };

    void Collect(const Object& object, bool isInGroup);

    std::vector<Part> m_Parts;
    float m_CurrentPosY = 0;
    int m_Frames = 0;
    bool m_Initialized = false;
};

// Takes its scale from its height, when asked.
class YCorrespondsToScaleMultiplier : public Component {
public:
    Curve scaleCurve;  // from `minPosY` at 0 to `maxPosY` at 1
    float minPosY = 0, maxPosY = 0;
    bool isReverse = false;

    void Refresh();
};

// Is as far away as it is high, from its first frame on and when asked.
class YCorrespondsToZ : public Component {
public:
    void Refresh();

protected:
    void OnStart() override { Refresh(); }
};
