#pragma once

#include <functional>
#include <vector>

#include "engine/data/math.h"

// The area in which free blocks float, and its columns: each block reserves one, so that they spread out.
class FloatTargets {
public:
    void SpreadEvenly(Rect area, int blockCount);
    void SpreadByStep(Rect area, int blockCount, float step);  // the area grows to the right until all have a column

    // Each reserves what it answers. The first looks in the block's own slice of the area, and settles for any place.
    float TakeByOrder(int orderId, const std::function<bool(float x)>& isAvoided = {});
    float TakeAtRandom();
    float RandomY() const;

    void Reserve(float x);
    void Release(float x) { std::erase(m_Reserved, x); }
    void ReleaseAll();

    const Rect& Area() const { return m_Area; }
    const std::vector<float>& Columns() const { return m_Total; }

private:
    float SliceStart(int orderId) const;
    bool IsReserved(float x) const;
    void UpdateFreeFloatTargets();

    Rect m_Area;
    int m_BlockCount = 0;
    std::vector<float> m_Total, m_Reserved, m_Free;
};
