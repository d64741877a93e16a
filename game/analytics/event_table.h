#pragma once

#include "game/analytics/analytics_event.h"

// The table of events (event_table.cpp) says which parameters each has, and in which order. What describes the moment, like
// the song, the level or the practice run, is looked up there; an operation gives only what its caller knows.
namespace EventTable {
using Given = std::initializer_list<AnalyticsParameter>;

// Neither sends anything while the Tuner's isBackendAnalytics is off.
void Send(std::string_view row, Given given = {});
void SendAs(std::string name, std::string_view row, Given given = {});  // for names that are put together
void SendName(std::string_view name);                                   // an event without parameters needs no row
}  // namespace EventTable
