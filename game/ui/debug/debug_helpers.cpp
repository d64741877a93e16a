/*
 * Times a stretch of code by the steady clock and logs the result, and switches the first children
 * of an object on and off by a key.
 */
#include "game/ui/debug/debug_helpers.h"

#include "engine/data/numbers.h"
#include "engine/time/date_time.h"

COMPONENT(Debug_Timer, Component, ActivateTimer, ShowResults)
COMPONENT(Debug_DisableWings, Component, key)

namespace {
constexpr size_t MostWings = 10;
}

double Debug_Timer::Now() { return Clock::SteadySeconds(); }

void Debug_Timer::ShowResults() {
    // Taking the start time out also stops the watch, so a second call logs nothing.
    if (const auto start = std::exchange(m_StartTime, std::nullopt))
        Log::Info("Debug duration: ", Numbers::General(Now() - *start));
}

void Debug_DisableWings::OnFrame() {
    if (!Input::WasPressed(key)) return;
    // With twelve children the indices 0 to 9 are switched, with three just 0 to 2.
    for (size_t index = 0; index < std::min(Owner().Children().size(), MostWings); ++index) {
        Object& wing = *Owner().Children()[index];
        wing.SetActive(!wing.IsActive());
    }
}
