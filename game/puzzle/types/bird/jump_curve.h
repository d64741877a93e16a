#pragma once

#include "engine/data/math.h"
#include "engine/drawing/animation/curve.h"

// A chain of jumps over time: even in x, steep at the landings and round at the top.
class JumpCurve {
public:
    // How a shallow take-off or landing is made steeper.
    struct Shape {
        float steepEnough = 9.9f, nearlySteep = 9;
        float smallFactor = 2, bigFactor = 2.5f;  // from `nearlySteep` on, and below it

        float Steepened(float slope) const;
    };

    struct Jump {
        Vector2 target;
        float landingTime = 0;
        float height = 0;        // above the higher of its ends
        int answerIndex = 0;     // of what it lands on
        float approachTime = 0;  // from which the bird collides with that
    };

    JumpCurve() = default;
    JumpCurve(Vector2 start, Shape shape);

    void Add(const Jump& jump);  // later than the one before
    Vector2 At(float time) const { return {m_X.Evaluate(time), m_Y.Evaluate(time)}; }
    const std::vector<Jump>& Jumps() const { return m_Jumps; }

private:
    Shape m_Shape;
    Curve m_X, m_Y;
    std::vector<Jump> m_Jumps;
};
