/*
 * Compares the UTC clock with the season just once, at the start, so a boundary that passes later
 * changes nothing.
 */
#include "game/ui/behaviours/time_active_element.h"

#include "engine/time/date_time.h"

RECORD(TimeData, day, month, year)
COMPONENT(TimeActiveElement, Component, startTime, endTime)

void TimeActiveElement::OnStart() {
    const auto start = DateTime::From(startTime.year, startTime.month, startTime.day);
    const auto end = DateTime::From(endTime.year, endTime.month, endTime.day);
    if (!start || !end) Log::Fault(Owner().Path(), ": TimeActiveElement names a date that doesn't exist");
    // An invalid date hides the object as well. An end of 5 January hides it from just after 00:00
    // that day.
    if (!start || !end || Clock::UtcNow() < *start || Clock::UtcNow() > *end) Owner().SetActive(false);
}
