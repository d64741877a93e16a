#pragma once

#include "engine/data/log.h"
#include "game/analytics/event_table.h"
#include "game/types/analytics_types.h"
#include "game/types/core_types.h"
#include "game/types/economy_types.h"
#include "game/types/music_types.h"

// The operations of the AnalyticsManager stand in families, one for each part of the game.
class EventFamily {
protected:
    using Text = std::string_view;

    static void Send(Text row, EventTable::Given given = {}) { EventTable::Send(row, given); }
    static void SendAs(std::string name, Text row, EventTable::Given given = {}) { EventTable::SendAs(name, row, given); }
    static void SendName(const auto&... pieces) { EventTable::SendName(Join(pieces...)); }
};
