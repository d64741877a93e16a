#pragma once

#include <functional>
#include <vector>

#include "engine/data/math.h"

// The area in which free blocks float, and its columns: each block reserves one, so that they spread out.
class FloatTargets {
public:
    void SpreadEvenly(Rect area, int blockCount);
    void SpreadByStep(Rect area, int blockCount, float step);  // the area grows to the right until all have a column

    // In the block's own slice of the area, or else anywhere; it is reserved for the block.
    float TakeByOrder(int orderId, const std::function<bool(float x)>& isAvoided = {});
    float RandomY() const;
    float Top() const { return m_Area.max.y; }

    void Reserve(float x);
    void Release(float x) { std::erase(m_Reserved, x); }

    const std::vector<float>& Columns() const { return m_Total; }

private:
    float SliceStart(int orderId) const;
    bool IsReserved(float x) const;

    Rect m_Area;
    int m_BlockCount = 0;
    std::vector<float> m_Total, m_Reserved;
};
