/*
 * Hands a component's switching, removal and routine stops on to Lifecycle and RoutineScheduler.
 */
#include "engine/objects/lifecycle.h"
#include "engine/objects/routine_scheduler.h"

void Component::SetOn(bool on) {
    m_On = on;
    if (m_Owner) Lifecycle::Refresh(*this);  // a constructor may switch it off
}

void Component::Remove() { Lifecycle::Destroy(*this); }

void Component::StopRoutines() { RoutineScheduler::StopAll(*this); }

void Component::StopRoutines(std::string_view name) { RoutineScheduler::StopNamed(*this, name); }
