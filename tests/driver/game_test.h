#pragma once

#include "engine/interface/text.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/flow/server_connector_manager.h"
#include "game/types/core_types.h"
#include "tests/driver/core_test.h"

// The whole game on a new device. It isn't started yet, so that a test can choose screen, clock or backend first:
// begin with player.StartGame() for a newcomer, or with player.GoToHub().
class GameTest : public EngineTest {
protected:
    AnalyticsRecorder analytics;

    static SaveManager& Save() { return *SaveManager::Instance(); }
    static GameController& Game() { return *GameController::Instance(); }
    std::string TextOf(std::string_view name) const { return player.Find<Text>(name).GetText(); }

    void Tap(std::string_view name, float seconds = 0.6f) { Tap(player.Find(name), seconds); }
    void Tap(Object& object, float seconds = 0.6f) {  // and waits until what it opens stands still
        const std::string path = object.Path();
        ASSERT_TRUE(player.Tap(object)) << path;
        player.Wait(seconds);
    }
    void TapTwice(Vector2 pixel) {  // fast; the second tap meets what the first has brought there
        player.TapAt(pixel);
        player.Wait(0.1f);
        player.TapAt(pixel);
        player.Wait(0.4f);
    }

    // Into the account NAME@example.org, which is made where there is none.
    void SignInAs(const std::string& name) {
        ServerManager::Instance()->SetUserEmailSignIn(name + "@example.org", Password);
        ServerConnectorManager::Instance()->ForceConnect();
        AwaitConnection();
    }
    void AwaitConnection() {  // and whatever screen it leads to
        player.Wait(0.4f);
        ASSERT_TRUE(player.WaitUntil([] { return !ServerConnectorManager::Instance()->IsConnecting(); }, 600));
        player.WaitForScreen();
        player.Wait(0.5f);
    }
};
