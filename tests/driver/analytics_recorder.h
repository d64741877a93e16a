#pragma once

#include "game/analytics/analytics_sink.h"

// Takes the place of the analytics' file, and keeps each event as its name and values, with or without consent:
//     EXPECT_THAT(analytics.events, Contains("ScreenVisit Hub"));
struct AnalyticsRecorder final : AnalyticsSink {
    std::vector<std::string> events;

    AnalyticsRecorder() { Replace(this); }
    ~AnalyticsRecorder() { Replace(nullptr); }

    void Log(const AnalyticsEvent& event) override;
    void SetUserProperty(std::string_view name, std::string_view value) override;  // "userId=…"
};
