#pragma once

#include "game/practice/player_practice_run_data.h"
#include "tests/driver/game_test.h"
#include "tests/driver/test_backend.h"

// The whole game, not yet started, with a backend of the test's own.
class ProgressTest : public GameTest {
protected:
    // A completed easy scale run in D minor, of ten seconds, as the next start finds it.
    static void StoreRun(int number) {
        PlayerPracticeRunData run;
        run.practiceRunId = Join("run", number);
        run.theme = "Stairs", run.difficulty = "Easy", run.scaleType = "Minor", run.scaleKey = "2";
        run.completed = "True", run.playTime = "10";
        Save().SaveData(Join("PracticeRunData_", number), run.Json());
    }

    TestBackend backend;
};

class ProgressShapesTest : public ProgressTest, public testing::WithParamInterface<std::pair<int, int>> {
protected:
    ProgressShapesTest() { player.SetScreen(GetParam().first, GetParam().second); }
};
