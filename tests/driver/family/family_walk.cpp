#include "tests/driver/family/family_walk.h"

#include <filesystem>

#include "engine/data/reflection.h"
#include "tests/driver/classroom.h"
#include "tests/driver/family/family_game.h"

namespace fs = std::filesystem;

namespace {
constexpr size_t DiaryLength = 200;

LivingCopy::Answers BeginGame(int number, const std::string& folder) {
    const auto game = std::make_shared<FamilyGame>(number, Join(folder, "/device", number));
    return [game](const std::string& order) { return ToJson(game->Do(FromJson<FamilyOrder>(order).value())); };
}
}  // namespace

FamilyWalk::FamilyWalk(int seed)
    : m_Random(seed), m_Games{LivingCopy([this] { return BeginGame(0, m_Folder.Path()); }), LivingCopy([this] {
                                  return BeginGame(1, m_Folder.Path());
                              })} {
    SetUpClass();
}

void FamilyWalk::Play(int deeds) {
    int device = 0;
    for (int deed = 0; deed < deeds; ++deed) {
        if (Below(30) == 0) ChangeServer();
        if (Below(4) == 0) device = 1 - device;
        Ask(device);
    }
    CatchUp();
}

FamilyReport FamilyWalk::Ask(int device, std::string_view deed, std::string_view player) {
    const FamilyOrder order{m_Server.Address(), std::string(deed), std::string(player), Below(1 << 30), m_LastThing, m_Ticks};
    const FamilyReport report = FromJson<FamilyReport>(m_Games[device].Ask(ToJson(order))).value();
    for (const std::string& line : report.diary) Note(line);
    if (!report.fault.empty()) throw std::runtime_error(Join("device ", device, ": ", report.fault));
    m_LastThing = report.lastThing;
    m_Ticks = std::max(m_Ticks, report.ticks);
    m_WasShared[device] = m_WasShared[device] || report.isShared;
    m_Ledger.Enter(device, report);
    m_Last[device] = report;
    Look(device, false);
    return report;
}

void FamilyWalk::Look(int device, bool isCaughtUp) {
    const std::string faults = m_Ledger.FaultOf(m_Last[device], isCaughtUp);
    if (!faults.empty()) throw std::runtime_error(Join(m_Last[device].player, " on device ", device, faults));
}

// ---- The server

void FamilyWalk::ChangeServer() {
    const std::string backup = m_Folder.Path() + "/backup";
    const int deed = fs::exists(backup) ? Below(3) : 0;
    Note(std::array{"the server gets a backup", "the server is restored", "the server is set up anew"}[deed]);
    m_Server.ChangeData([&](const std::string& data) {
        const auto copy = [](const std::string& from, const std::string& to) {
            fs::remove_all(to);
            fs::copy(from, to, fs::copy_options::recursive);
        };
        if (deed == 0) return copy(data, backup);
        fs::remove_all(data);
        fs::create_directories(data);
        if (deed == 1) copy(backup, data);
    });
    if (deed == 0) return;
    m_Ledger.LosePupils();
    if (deed == 2) SetUpClass();
}

void FamilyWalk::SetUpClass() {
    const std::string teacher = m_Server.CreateAccount("kim@example.org", FamilyGame::PupilPassword);
    Classroom room(m_Server, teacher, FamilyGame::ClassName, FamilyGame::GroupCode);
    for (const std::string& pupil : FamilyGame::Pupils)
        room.AddStudent(m_Server.CreateAccount(pupil + "@pupils.invalid", FamilyGame::PupilPassword), pupil);
    for (const std::string& task : FamilyGame::Tasks) room.AddComposeTask(task);
}

// ---- The end

void FamilyWalk::CatchUp() {
    Note("everybody catches up");
    for (const int device : {0, 1}) GoHome(device);
    for (const bool isLast : {false, true}) {
        for (const int device : {0, 1}) CatchUp(device, isLast);
    }
}

// To the hub, online, at the server, on a device that nobody shares.
void FamilyWalk::GoHome(int device) {
    Ask(device, "Crash");
    Ask(device, "Start");
    Ask(device, "RaiseLine");
    if (m_Last[device].isShared) Ask(device, "EndSharing");
    if (m_Last[device].isAway) Ask(device, "ChangeServer");
}

void FamilyWalk::CatchUp(int device, bool isLast) {
    for (const char* child : {"Anna", "Ben"}) {
        Ask(device, "SignIn", child);
        Ask(device, "Wait");
        Look(device, isLast);
    }
    if (!m_WasShared[device]) return;
    Ask(device, "Share", FamilyGame::Pupils[0]);
    Look(device, isLast);
    Ask(device, "Quit");
    Ask(device, "Start", FamilyGame::Pupils[1]);
    Look(device, isLast);
    Ask(device, "EndSharing");
}

void FamilyWalk::Note(std::string_view deed) {
    m_Diary.emplace_back(deed);
    if (m_Diary.size() > DiaryLength) m_Diary.pop_front();
}
