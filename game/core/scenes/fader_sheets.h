#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

// The scene fader's picture. Its children are sheets of the screen's size, which slide in from the left one after the other,
// and leave to the right, the uppermost first.
class FaderSheets : public Component {
public:
    float lag = 0.24f;             // between two sheets, as a share of the whole movement
    float edgeWidth = 0;           // how far a sheet's cut edge reaches beyond it
    float leavingDuration = 0.5f;  // seconds
    Curve curve;

    void ShowComing(float progress);  // 0: none is seen, 1: covered
    void ShowLeaving(float progress);

protected:
    void OnCreate() override { ShowComing(0); }

private:
    float Travelled(int turn, float progress) const;
    void Place(Object& sheet, float screens) const;
};
