#pragma once

#include "game/types/core_types.h"
#include "tests/driver/core_test.h"

// The whole game on a new device. It isn't started yet, so that a test can choose screen, clock or backend first:
// begin with player.StartGame() for a newcomer, or with player.GoToHub().
class GameTest : public EngineTest {
protected:
    AnalyticsRecorder analytics;

    void Tap(std::string_view name, float seconds = 0.6f) {  // and waits until what it opens stands still
        ASSERT_TRUE(player.Tap(name)) << name;
        player.Wait(seconds);
    }
};
