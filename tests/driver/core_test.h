#pragma once

#include "game/analytics/analytics.h"
#include "tests/driver/engine_test.h"

// Takes the place of the analytics, and keeps their events:  EXPECT_THAT(analytics.events, Contains("ScreenVisit Hub"));
struct AnalyticsRecorder : AnalyticsManager {
    std::vector<std::string> events;

    void OnEvent(const std::string& line) override { events.push_back(line); }
};

// The managers of the core scene, created but before their first frame; no screen.
class CoreTest : public EngineTest {
protected:
    void SetUp() override { LoadCore(); }

    void LoadCore() { Scene::LoadNow("Core", Scene::ERole::Beside); }
    void RestartCore() {  // as after a kill: only what was written to the disk stays
        player.StartEngine();
        LoadCore();
    }

    AnalyticsRecorder analytics;
};
