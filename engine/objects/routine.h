#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <type_traits>
#include <utility>

class Component;
class Routine;
class RoutineState;

// What a routine waits for: co_await Step();
struct [[nodiscard]] Wait {
    enum class EFor : uint8_t { Steps, ServiceStep, Frame, GameTime, RealTime, EndOfFrame, Routine };
    EFor what;
    int64_t amount;  // steps still to come, or the frame or time at which it ends

    bool await_ready() const { return what == EFor::Steps && amount <= 0; }
    void await_suspend(std::coroutine_handle<RoutineState> routine) const;
    void await_resume() const {}
};

inline Wait Steps(int count) { return {Wait::EFor::Steps, count}; }  // physics steps: they stand still in a pause
inline Wait Step() { return Steps(1); }
inline Wait ServiceStep() { return {Wait::EFor::ServiceStep, 1}; }  // for saving and the backend: goes on in a pause
Wait Frame();                                                       // the next one, after its OnFrame
Wait Seconds(float seconds);                                        // of game time
Wait RealSeconds(float seconds);
inline Wait EndOfFrame() { return {Wait::EFor::EndOfFrame, 0}; }  // after drawing, before the destructions

// A started routine; safe to keep after its end. Awaiting it waits until it has ended or was stopped.
class RoutineHandle {
public:
    bool IsRunning() const { return State(); }
    void Stop() const;

    bool await_ready() const { return !IsRunning(); }
    void await_suspend(std::coroutine_handle<RoutineState> routine) const;
    void await_resume() const {}

private:
    friend class RoutineScheduler;
    RoutineState* State() const;

    uint32_t m_Slot = 0, m_Generation = 0;
};

// The promise of a routine. Only the scheduler looks inside.
class RoutineState {
public:
    RoutineState() = default;
    template <class Author, class... Parameters>
    requires std::is_base_of_v<Component, std::remove_cvref_t<Author>> RoutineState(Author& author, Parameters&...)
        : m_Owner(const_cast<std::remove_cvref_t<Author>*>(&author)) {}

    static void* operator new(size_t size);  // from a pool: every note starts a routine
    static void operator delete(void* frame, size_t size);

    Routine get_return_object(const char* name = __builtin_FUNCTION());
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { m_Exception = std::current_exception(); }

private:
    friend class RoutineScheduler;
    friend class Routine;

    Component* m_Owner = nullptr;  // until it starts: its author
    const char* m_Name = "";
    RoutineHandle m_Handle;
    RoutineState *m_Previous = nullptr, *m_Next = nullptr;  // among the routines of its owner
    RoutineState *m_Outer = nullptr, *m_Inner = nullptr;    // the routine that it is a part of, and its own part
    std::exception_ptr m_Exception;                         // its own, or its part's on the way up
    bool m_InSection = false, m_Stopped = false, m_IsAwaited = false, m_LostInner = false;
};

// What a coroutine returns. It runs to its first wait in one of four ways:
//     Blink();                     on its author, at the end of the line
//     RoutineHandle h = Blink();   the same, and can be stopped by h
//     Start(owner, Blink());       on another component
//     co_await Blink();            as a part of the routine that awaits it: stopped with it, throws into it
class Routine {
public:
    using promise_type = RoutineState;

    Routine(Routine&& other) noexcept : m_State(std::exchange(other.m_State, nullptr)) {}
    ~Routine();
    operator RoutineHandle() &&;

    bool await_ready() const { return false; }
    bool await_suspend(std::coroutine_handle<RoutineState> outer);
    void await_resume() const;

private:
    friend RoutineState;
    friend RoutineHandle Start(Component& owner, Routine routine);
    explicit Routine(RoutineState& state) : m_State(&state) {}

    RoutineState* m_State;
    RoutineState* m_Outer = nullptr;
};

// Refused with a warning where the owner's object is inactive.
RoutineHandle Start(Component& owner, Routine routine);

// co_await Finished(load); for whatever has IsDone(). Looks once a frame.
template <class Load>
Routine Finished(Load load) {
    while (!load.IsDone()) co_await Frame();
}
