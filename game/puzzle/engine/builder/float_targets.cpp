/*
 * Splits an area into columns and hands out a random free one from the slice that belongs to a
 * block's order. One of the Spread calls must come first; it also forgets what was reserved.
 * Reserved columns are compared by their exact value, so Release needs the very x that was taken.
 */
#include "game/puzzle/engine/builder/float_targets.h"

#include <algorithm>

#include "engine/time/random.h"

void FloatTargets::SpreadEvenly(Rect area, int blockCount) {
    m_Area = area;
    m_BlockCount = blockCount;
    m_Total.clear();
    m_Reserved.clear();
    // Four blocks in an area from 0 to 12 get slices 3 wide and columns in their middles: 1.5,
    // 4.5, 7.5 and 10.5.
    for (int column = 0; column < blockCount; ++column) m_Total.push_back((SliceStart(column) + SliceStart(column + 1)) / 2);
}

void FloatTargets::SpreadByStep(Rect area, int blockCount, float step) {
    m_Area = area;
    m_BlockCount = blockCount;
    m_Total.clear();
    m_Reserved.clear();
    float x = area.min.x;
    // The step must be above 0. Five blocks in an area from 0 to 3 with step 1 get columns 0 to 4,
    // and the right edge moves to 5.
    for (; x < area.max.x || std::ssize(m_Total) < blockCount; x += step) m_Total.push_back(x);
    m_Area.max.x = x;
}

float FloatTargets::TakeByOrder(int orderId, const std::function<bool(float x)>& isAvoided) {
    if (m_Total.empty()) return m_Area.Center().x;
    std::vector<float> candidates;
    std::ranges::copy_if(m_Total, std::back_inserter(candidates), [&](float x) {
        return x >= SliceStart(orderId) && x <= SliceStart(orderId + 1) && !IsReserved(x) && !(isAvoided && isAvoided(x));
    });
    // This x may lie between columns, and neither reservations nor isAvoided are asked again.
    if (candidates.empty()) candidates.push_back(Random::Float(m_Total.front(), m_Total.back()));
    const float x = Random::OneOf(candidates);
    Reserve(x);
    return x;
}

float FloatTargets::RandomY() const { return Random::Float(m_Area.min.y, m_Area.max.y); }

void FloatTargets::Reserve(float x) {
    if (!IsReserved(x)) m_Reserved.push_back(x);
}

float FloatTargets::SliceStart(int orderId) const { return m_Area.min.x + DivideOrZero(m_Area.Width(), m_BlockCount) * orderId; }

bool FloatTargets::IsReserved(float x) const { return std::ranges::count(m_Reserved, x) > 0; }
