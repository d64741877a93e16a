#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <span>
#include <vector>

// Carries values from one thread to one other, without locks and without allocating.
template <class T>
class RingQueue {
public:
    explicit RingQueue(size_t capacity) : m_Values(capacity) {}

    // Takes as many as fit and answers how many. The reader sees them all at the same moment.
    size_t Push(std::span<const T> values) {
        const size_t pushed = m_Pushed.load(std::memory_order_relaxed);
        const size_t room = m_Values.size() - (pushed - m_Popped.load(std::memory_order_acquire));
        const size_t count = std::min(values.size(), room);
        for (size_t i = 0; i < count; ++i) m_Values[(pushed + i) % m_Values.size()] = values[i];
        m_Pushed.store(pushed + count, std::memory_order_release);
        return count;
    }

    // Calls `take` with each value that is there now, oldest first.
    template <class Take>
    void PopAll(Take take) {
        const size_t pushed = m_Pushed.load(std::memory_order_acquire);
        for (size_t i = m_Popped.load(std::memory_order_relaxed); i != pushed; ++i) take(m_Values[i % m_Values.size()]);
        m_Popped.store(pushed, std::memory_order_release);
    }

private:
    std::vector<T> m_Values;
    std::atomic<size_t> m_Pushed = 0, m_Popped = 0;
};
