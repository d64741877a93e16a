#pragma once

#include <numeric>
#include <vector>

#include "engine/time/random.h"

// Draws the numbers below a count by chance, each once before any comes again, and none twice in a row.
class RandomBag {
public:
    explicit RandomBag(int count) : m_Count(count) {}

    int Draw() {  // 0 where the count is below 1
        if (m_Left.empty()) {
            m_Left.resize(m_Count > 1 ? m_Count : 1);
            std::iota(m_Left.begin(), m_Left.end(), 0);
            Random::Shuffle(m_Left);
            if (m_Left.back() == m_Last) std::swap(m_Left.back(), m_Left.front());
        }
        m_Last = m_Left.back();
        m_Left.pop_back();
        return m_Last;
    }

private:
    int m_Count, m_Last = -1;
    std::vector<int> m_Left;
};
