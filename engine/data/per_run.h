#pragma once

#include <memory>

class PerRunBase {
public:
    static void ResetAll();

protected:
    PerRunBase() : m_Next(s_First) { s_First = this; }
    ~PerRunBase() = default;
    virtual void Reset() = 0;

private:
    static inline constinit PerRunBase* s_First = nullptr;
    PerRunBase* m_Next;
};

// A static value that is as new for each run of the engine, so that a test can restart the game inside one process.
// Every static that changes lives in one:  PerRun<State> state;  state->coins = 3;
template <class T>
class PerRun final : PerRunBase {
public:
    T* operator->() { return &m_Value; }
    T& operator*() { return m_Value; }

private:
    void Reset() override {
        std::destroy_at(&m_Value);
        std::construct_at(&m_Value);
    }

    T m_Value{};
};

inline void PerRunBase::ResetAll() {
    for (PerRunBase* value = s_First; value; value = value->m_Next) value->Reset();
}
