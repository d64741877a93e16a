#pragma once

#include "engine/interface/button.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/flow/server_connector_manager.h"
#include "tests/driver/screen_check.h"
#include "tests/ui/pop_up_test.h"

// Begins in the hub, and knows the ways from the settings to the grown-ups' screens.
class AccountScreensTest : public PopUpTest {
protected:
    static SaveManager& Save() { return *SaveManager::Instance(); }

    void OpenFromSettings(std::string_view button) {
        OpenSettings();
        TapAndSettle(button);
        Settle();
    }
    void PassGate() {
        SwipeWith(2, {1, 0});
        player.Wait(1);
    }
    void WaitForConnection() {
        player.Frames(30);
        ASSERT_TRUE(player.WaitUntil([] { return !ServerConnectorManager::Instance()->IsConnecting(); }, 60));
        player.WaitForScreen();
        Settle();
    }
    // Quits, and starts until a button of the start-up can be tapped.
    void RestartUntil(std::string_view button) {
        player.Quit();
        player.LaunchGame();
        player.Wait(1);
        ASSERT_TRUE(player.WaitUntil([&] { return Object::Find("Shared Canvases") && player.CanTouch(button); })) << button;
        Settle();
    }
    void OnEveryShape(const std::function<void()>& look) {
        for (const auto& [width, height] : ScreenShapes) {
            player.SetScreen(width, height);
            player.RestartGame();
            look();
        }
    }
};
