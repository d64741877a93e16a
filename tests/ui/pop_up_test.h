/*
 * Gives the UI tests a common start in the hub and short ways to tap, wait and add objects. A test
 * can put its own widgets on a page beside the loaded screen and then use them through the same
 * player.
 */
#pragma once

#include "engine/device/screen.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/flow/settings_pop_up.h"
#include "tests/driver/game_test.h"

// Begins in the hub.
class PopUpTest : public GameTest {
protected:
    void SetUp() override { player.GoToHub(); }

    void Settle() { player.Wait(0.45f); }  // longer than any opening or closing
    void TapBeside() {
        // A point near the left edge at half height, which works as long as no window reaches that
        // far.
        player.TapAt({20, static_cast<float>(Screen::Height()) / 2});
        Settle();
    }
    void OpenSettings() { Tap("Settings Button"); }
    // Onto a canvas "Page", over the screen that is there.
    void Place(std::string_view objects) {
        // Takes one or more JSON objects separated by commas, without the brackets around them.
        player.WriteContent("scenes/page.json",
                            Join(R"({"children": [{"name": "Page", "Canvas": {"order": 1}, "children": [)", objects, "]}]}"));
        Scene::LoadNow("Page", Scene::ERole::Beside);
    }

    static bool IsWorldListening() { return GUIController::Instance()->IsEnabledInputController(); }
    static void GiveLegalAddresses() {
        Tuner::Instance()->privacyPolicyUrl = "https://example.org/privacy";
        Tuner::Instance()->termsOfUseUrl = "https://example.org/terms";
    }
};
