#pragma once

#include "tests/driver/analytics_recorder.h"
#include "tests/driver/engine_test.h"

inline constexpr const char* Password = "do-re-mi";  // of the players' accounts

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
