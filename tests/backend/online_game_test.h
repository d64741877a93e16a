#pragma once

#include "game/flow/server_connector_manager.h"
#include "tests/core/save/save_fixture.h"
#include "tests/ui/pop_up_test.h"

// The whole game with a backend of the test's own. It begins in the hub, as a guest.
class OnlineGameTest : public PopUpTest {
protected:
    static ServerConnectorManager& Watchdog() { return *ServerConnectorManager::Instance(); }
    void AwaitSaving() {
        player.Frames();
        ASSERT_TRUE(player.WaitUntil([] { return !Server().IsSavingToDatabase(); }, 600));
    }
    std::string RecordOf(const std::string& name) { return "users/" + backend.UserIdOf(name + "@example.org"); }

    TestBackend backend;
};
