#pragma once

#include "game/analytics/analytics_event.h"

// Where events end. The game's own is a file of JSON lines in the data folder: nothing leaves the device.
class AnalyticsSink {
public:
    static constexpr const char *File = "analytics/events.jsonl", *OlderFile = "analytics/older_events.jsonl";
    static constexpr size_t LargestFile = 128 * 1024;  // bytes; a full one takes the place of the older one

    static AnalyticsSink& Current();
    static void Replace(AnalyticsSink* sink);  // none: the file again

    // The player's consent. While it is off, events are dropped, not kept for later.
    static void SetCollectionEnabled(bool isEnabled);
    static bool IsCollectionEnabled();
    static void DeleteNotes();  // once the consent is taken back

    virtual void Log(const AnalyticsEvent& event) = 0;
    virtual void SetUserProperty(std::string_view name, std::string_view value) = 0;

protected:
    ~AnalyticsSink() = default;
};
