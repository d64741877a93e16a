/*
 * Gives the save tests a core scene, a simulated backend and the steps to restart, sign in and
 * change device. Restart brings up only the local save, while RestartOnline also signs in as the
 * current account and waits for the writes. The backend outlives these restarts, so a record
 * written on one device can be read on the next.
 */
#pragma once

#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "tests/driver/core_test.h"
#include "tests/driver/test_backend.h"

inline SaveManager& Save() { return *SaveManager::Instance(); }
inline ServerManager& Server() { return *ServerManager::Instance(); }
inline int StarterCoins() { return Tuner::Instance()->starterPackCoins; }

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
        player.Frames();
        SignIn();
        if (Save().IsMultiAccountEnabled()) Save().ReloadPlayerData();
        Settle();
    }
    // Signs in by one of three ways: a classroom account, an email address, or as a guest when the
    // account is empty. It has to return void for the ASSERT, which leaves only this method, so a
    // caller carries on after a failure.
    void SignIn() {
        if (Save().IsMultiAccountEnabled()) {
            Server().SetMultiAccountDevice(account, Password);
            if (backend.UserIdOf(Address()).empty()) backend.CreateAccount(Address(), Password);
        } else if (!account.empty()) {
            Server().SetUserEmailSignIn(Address(), Password);
        }
        Server().SetValidConnectionTryout(false);
        Server().Init();
        ASSERT_TRUE(player.WaitUntil([] { return Server().IsReady(); }));
    }
    void Settle() { player.Wait(1.2f); }  // until merged writes are answered
    // Takes effect with the next restart, which then finds a new data folder. A second call
    // appends the ending again and so gives yet another device.
    void ChangeDevice() { player.settings.dataFolder += "-next"; }

    std::string Address() const { return account + "@pupils.invalid"; }
    // Creates the account if there is none yet, so a test can fill a record before the first
    // sign-in.
    std::string RecordPath() {
        const std::string userId = backend.UserIdOf(Address());
        return "users/" + (userId.empty() ? backend.CreateAccount(Address(), Password) : userId);
    }
    TestBackend::Record Record() { return backend.ReadRecord(RecordPath()); }
    void WriteRecord(const StoreChanges& changes) { backend.Write(RecordPath(), changes); }  // as another device would

    TestBackend backend;
    std::string account = "anna";  // who signs in next; empty for a guest
};
