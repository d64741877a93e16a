#pragma once

#include <string_view>

#include "engine/objects/routine.h"

// Starts, resumes and ends routines. For the engine only.
class RoutineScheduler {
public:
    static RoutineHandle Start(RoutineState& routine, Component* owner);
    static bool StartInner(RoutineState& inner, RoutineState& outer);  // true when the outer one has to wait
    static void Enqueue(RoutineState& routine, Wait wait);
    static void EnqueueBehind(RoutineState& routine, RoutineHandle awaited);

    static void Stop(RoutineState& routine);
    static void StopAll(Component& owner);
    static void StopNamed(Component& owner, std::string_view name);

    static void AfterStep(bool isServiceOnly);
    static void AfterFrame();
    static void AtEndOfFrame();

    // Those whose routines still run on other components, and may use their `this`.
    static std::vector<const Component*> DestroyedAuthors();

private:
    static void Enrol(RoutineState& routine, Component& owner);
    static void Leave(RoutineState& routine);
    static void Resume(RoutineState& routine);
    static void Finish(RoutineState& routine);
    static void ResumeThoseBehind(RoutineHandle ended);
    static void DestroyIfIdle(RoutineState& routine);
    static void ResumeDue(auto& queue, auto isDue);
};
