#pragma once

#include <cstddef>
#include <typeinfo>

[[noreturn]] void ThrowNone(const std::type_info& wanted);

// What every -> and * of something that may be none goes through: a fault of one component instead of a crash.
template <class T>
T* NotNone(T* pointer) {
    if (!pointer) [[unlikely]] {
        ThrowNone(typeid(T*));
    }
    return pointer;
}

// The answer of Instance() and Get<T>(): a plain pointer whose -> and * throw where it is none. Good to the end of the frame.
//     if (const auto bird = Birdie::Instance()) bird->Hop();
template <class T>
class Maybe {
public:
    Maybe() = default;
    Maybe(std::nullptr_t) {}
    explicit Maybe(T* pointer) : m_Pointer(pointer) {}

    T* Get() const { return m_Pointer; }
    operator T*() const { return m_Pointer; }
    T* operator->() const { return NotNone(m_Pointer); }
    T& operator*() const { return *NotNone(m_Pointer); }

private:
    T* m_Pointer = nullptr;
};
