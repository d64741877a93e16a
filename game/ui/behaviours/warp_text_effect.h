#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

class Lettering;

// Bends the text on its object along a curve, and again after each change of either. Each letter is lifted and turned.
class WarpTextEffect : public Component {
public:
    bool autoWarp = true;
    // From the text's left end at 0 to its right end at 1. A value of 1 lifts by the Tuner's increment for each letter
    // that the text has in the first frame.
    Curve vertexCurve{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}};

    void StartWarpText();
    void StopWarpText() { SetOn(false); }  // it stays bent until the text changes

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    void Warp(Lettering& text);

    Curve m_WarpedCurve;
    std::optional<int> m_WarpedVersion;
    float m_CurveScaleValue = 1;
};
