#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

// The three stars of a level.
class StarRow : public Component {
public:
    std::vector<Ref<Object>> iconStarFull;  // each lies over its empty place
    float landFrom = 1.7f;                  // a scale
    float landSeconds = 0.35f, secondsApart = 0.25f;
    Curve landCurve;

    void Show(int stars);
    void Land(int stars);  // one after the other; also in a paused game
    int Shown() const;

private:
    Routine LandAll(int stars);
    Routine LandOne(Ref<Object> star);
};
