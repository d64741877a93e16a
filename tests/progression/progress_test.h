#pragma once

#include "engine/interface/text.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/flow/server_connector_manager.h"
#include "game/practice/player_practice_run_data.h"
#include "tests/driver/game_test.h"
#include "tests/driver/test_backend.h"

// The whole game, not yet started, with a backend of the test's own.
class ProgressTest : public GameTest {
protected:
    static SaveManager& Save() { return *SaveManager::Instance(); }
    std::string TextOf(std::string_view name) const { return player.Find<Text>(name).GetText(); }

    void Tap(std::string_view name, float thenWait = 0.1f) {
        ASSERT_TRUE(player.Tap(name)) << name;
        player.Wait(thenWait);
    }

    void SignIn() {
        ServerManager::Instance()->SetUserEmailSignIn("anna@example.org", "a long enough password");
        ServerConnectorManager::Instance()->ForceConnect();
        player.Wait(0.4f);
        ASSERT_TRUE(player.WaitUntil([] { return !ServerConnectorManager::Instance()->IsConnecting(); }, 120));
        player.WaitForScreen();
        player.Wait(1.5f);
    }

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
