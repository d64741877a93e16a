#pragma once

#include "game/backend/memory_backend.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "tests/driver/core_test.h"

inline SaveManager& Save() { return *SaveManager::Instance(); }
inline ServerManager& Server() { return *ServerManager::Instance(); }

// The core scene with a backend, and of the start-up only what concerns the save.
class SaveTest : public CoreTest {
protected:
    void SetUp() override { Restart(); }

    void Restart() {  // after a kill
        RestartCore();
        Save().Initialize();
    }
    void RestartOnline() {
        Restart();
        Server().Init();
        ASSERT_TRUE(player.WaitUntil([] { return Server().IsReady(); }));
        Save().ApplyServerData();
        Settle();
    }
    void Settle() { player.Wait(1.2f); }  // until merged writes are answered
    void ChangeDevice() { player.settings.dataFolder += "-next"; }
    MemoryBackend::Record& Record() { return backend.records["users/" + backend.userId]; }

    MemoryBackend backend;
};
