#pragma once

#include <deque>
#include <random>

#include "tests/driver/child_process.h"
#include "tests/driver/family/family_ledger.h"
#include "tests/driver/process_copy.h"
#include "tests/driver/test_backend.h"

// A family at random: two children with accounts, guests and a class's pupils play on two devices, in turns and at the same
// time. Games are killed, lines go, and the server is set up anew, restored from a backup, or left for a device's own backend.
// Beside it stands a ledger of what each of them has made and earned: it throws where some of that is missing in the end, is
// there twice, or has reached somebody else.
class FamilyWalk {
public:
    explicit FamilyWalk(int seed);

    void Play(int deeds);

    const std::deque<std::string>& Diary() const { return m_Diary; }  // the last things that happened

private:
    FamilyReport Ask(int device, std::string_view deed = {}, std::string_view player = {});
    void Look(int device, bool isCaughtUp);
    void ChangeServer();
    void SetUpClass();
    void CatchUp();  // all devices and players, and looks whether anything is missing
    void GoHome(int device);
    void CatchUp(int device, bool isLast);
    void Note(std::string_view deed);
    int Below(int end) { return static_cast<int>(m_Random() % end); }

    std::mt19937 m_Random;
    const TemporaryFolder m_Folder;
    std::array<LivingCopy, 2> m_Games;  // made before the server has threads
    TestBackend m_Server{EBackendKind::ServerOnSqlite};
    FamilyLedger m_Ledger;
    std::array<FamilyReport, 2> m_Last;
    std::array<bool, 2> m_WasShared{};
    std::deque<std::string> m_Diary;
    int m_LastThing = 0;
    int64_t m_Ticks = 0;
};
