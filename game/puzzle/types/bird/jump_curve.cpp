/*
 * Turns each jump into keys of two curves over time, a straight line in x and a rise and fall in
 * y, each continuing from the last key of the jump before.
 */
#include "game/puzzle/types/bird/jump_curve.h"

#include <algorithm>

namespace {

float Slope(const CurveKey& from, const CurveKey& to) { return DivideOrZero(to.value - from.value, to.time - from.time); }

}  // namespace

float JumpCurve::Shape::Steepened(float slope) const {
    if (slope >= steepEnough) return slope;
    return slope * (slope >= nearlySteep ? smallFactor : bigFactor);
}

JumpCurve::JumpCurve(Vector2 start, Shape shape) : m_Shape(shape), m_X(Curve::Constant(start.x)), m_Y(Curve::Constant(start.y)) {}

void JumpCurve::Add(const Jump& jump) {
    CurveKey endX{jump.landingTime, jump.target.x};
    endX.slopeIn = m_X.keys.back().slopeOut = Slope(m_X.keys.back(), endX);
    m_X.keys.push_back(endX);

    // This reference is valid only until the insert below, which may move the keys, so the slope
    // is written first.
    CurveKey& start = m_Y.keys.back();
    const CurveKey peak{(start.time + jump.landingTime) / 2, std::max(start.value, jump.target.y) + jump.height};
    CurveKey end{jump.landingTime, jump.target.y};
    start.slopeOut = m_Shape.Steepened(Slope(start, peak));
    // Steepened expects a rising slope, hence the two signs: with the default shape a fall of -4
    // becomes 4, then 10, then -10.
    end.slopeIn = -m_Shape.Steepened(-Slope(peak, end));
    m_Y.keys.insert(m_Y.keys.end(), {peak, end});

    m_Jumps.push_back(jump);
}
