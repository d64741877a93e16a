#pragma once

#include "engine/interface/button.h"
#include "tests/driver/parent_gate.h"
#include "tests/driver/screen_check.h"
#include "tests/ui/pop_up_test.h"

// Begins in the hub, and knows the ways from the settings to the grown-ups' screens.
class AccountScreensTest : public PopUpTest {
protected:
    static constexpr const char* ConfirmButton = "Confirmation Canvas/Pop-up/Window/Buttons/Yes Button";

    void OpenFromSettings(std::string_view button) {
        OpenSettings();
        Tap(button);
        Settle();
    }
    void FillIn(std::string_view name, std::string_view password) {
        player.Type("Form/Address/Field", name);
        player.Type("Form/Password/Field", password);
        player.Tap("Sign In Button");
        AwaitConnection();
    }
    void FillInNew(std::string_view name, std::string_view password) {
        FillIn(name, password);
        Tap(ConfirmButton);
        AwaitConnection();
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
