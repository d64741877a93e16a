/*
 * Leads two games and one server through a list of steps and compares each report with a ledger.
 * Orders to the games go through Ask, which hands the clock and the number of the last thing from
 * one game to the other, enters the report in the ledger and then looks for faults. Server steps
 * change the stored data and take back the promises that no longer hold. At the end the accounts
 * are signed in on a new device and on both old ones, and a thing that is missing or misplaced
 * throws.
 */
#include "tests/driver/family/family_walk.h"

#include <filesystem>
#include <random>

#include "engine/data/reflection.h"
#include "tests/driver/classroom.h"
#include "tests/driver/family/family_game.h"
#include "tests/driver/family/family_tunes.h"

namespace fs = std::filesystem;

namespace {
constexpr size_t DiaryLength = 4000;  // an hour of two games

constexpr std::string_view BackUp = "BackUp", Restore = "Restore", SetUpAnew = "SetUpAnew", TakeBack = "TakeBack",
                           HandOut = "HandOut";

const std::string Accounts[] = {"Anna", "Ben", FamilyGame::Pupils[0], FamilyGame::Pupils[1], FamilyGame::Teacher};

LivingCopy BeginGame(int number, const std::string& folder) {
    return LivingCopy([=] {
        // The returned function holds the game, so its state lasts from one order to the next
        // after this scope has ended.
        const auto game = std::make_shared<FamilyGame>(number, Join(folder, "/device", number));
        return [game](const std::string& order) { return ToJson(game->Do(FromJson<FamilyOrder>(order).value())); };
    });
}
}  // namespace

// The same seed gives the same steps. Of the seeds for Any, those divisible by three begin without
// a start and sign-in, and those with remainder one leave the server alone: seed 7 starts both
// devices and has no server steps, seed 6 the reverse. A count below the four opening steps
// doesn't shorten them.
std::vector<FamilyStep> FamilyWalk::AnySteps(int seed, int count, EKind kind) {
    std::mt19937 random(seed);
    // Thirty bits remain, so the luck isn't negative as an int and its remainders can serve as
    // indexes.
    const auto luck = [&] { return static_cast<int>(random() >> 2); };
    std::vector<FamilyStep> steps;
    for (const int device : {0, 1}) {
        if (kind == EKind::Any && seed % 3 > 0)
            steps.insert(steps.end(), {{device, "Start", luck()}, {device, "SignIn", luck()}});
    }
    while (std::ssize(steps) < count) {
        const bool isServer = kind == EKind::Any && seed % 3 != 1 && random() % 15 == 0;
        // The braces fix the order of the draws, device before luck; in a function call's
        // parentheses it could differ between compilers.
        steps.push_back({isServer ? FamilyStep::Server : static_cast<int>(random() % 2), "", luck()});
    }
    return steps;
}

// The folder is declared before the games, so its path exists when they get it. The class needs
// the server, which is made after them.
FamilyWalk::FamilyWalk(EKind kind) : m_Kind(kind), m_Games{BeginGame(0, m_Folder.Path()), BeginGame(1, m_Folder.Path())} {
    SetUpClass();
}

void FamilyWalk::Play(const std::vector<FamilyStep>& steps) {
    const bool isTeachers = !steps.empty() && steps[0].luck % 3 == 0;
    if (m_Kind == EKind::Together) BeginTogether(isTeachers ? FamilyGame::Teacher : FamilyGame::Pupils[0]);
    for (const FamilyStep& step : steps) {
        // It is listed before it is done, because Ask and ChangeServer write the chosen deed into
        // the last step, and a step that throws must be in the list too.
        m_Steps.push_back(step);
        if (step.device == FamilyStep::Server) {
            ChangeServer(step);
            continue;
        }
        Ask(step);
        // The other game also reports after each deed, so a thing that reaches the wrong player
        // there is noticed at once.
        Ask({1 - step.device, std::string(FamilyGame::LookOn)});
    }
    // This comes before catching up, which would send what still waits on the devices and so hide
    // that it hadn't been sent. The common play ends in between, so that Watch doesn't time what
    // arrives while catching up.
    LookFromNewDevice();
    m_IsTogether = false;
    CatchUp();
}

void FamilyWalk::BeginTogether(const std::string& player) {
    for (const int device : {0, 1}) {
        Ask({device, "Start"});
        Ask({device, "SignIn"}, player);
    }
    m_IsTogether = true;
}

FamilyReport FamilyWalk::Ask(const FamilyStep& step, std::string_view player) {
    const int device = step.device;
    const FamilyOrder order{m_Server.Address(), step.deed, std::string(player), m_Last[1 - device].player,
                            m_IsTogether,       step.luck, m_LastThing,         m_Ticks};
    const FamilyReport report = FromJson<FamilyReport>(m_Games[device].Ask(ToJson(order))).value();
    // A step that named its deed keeps it; an empty one takes what the game chose, so that Steps
    // can be played again.
    if (!m_Steps.empty() && m_Steps.back().deed.empty()) m_Steps.back().deed = report.deed;
    for (const std::string& line : report.diary) Note(line);
    if (!report.fault.empty()) throw std::runtime_error(Join("device ", device, ": ", report.fault));
    m_LastThing = report.lastThing;
    // The clock doesn't run backwards when a game reports an earlier time. The first report has
    // nothing to be measured from, and a night counts as no play.
    const int64_t before = std::exchange(m_Ticks, std::max(m_Ticks, report.ticks));
    if (before > 0 && report.deed != "Sleep") m_PlayedMinutes += static_cast<float>(TimeSpan{m_Ticks - before}.TotalMinutes());
    m_Server.SetClock({m_Ticks});
    m_WasShared[device] = m_WasShared[device] || report.isShared;
    m_Ledger.Enter(device, report);
    // A deed belongs to whoever played when it was done, except a sign-in, which belongs to the
    // new player. The entry is made before the next line may erase it, so a deed that was sent
    // within the same order leaves nothing behind.
    if (!report.deed.empty()) m_Unsent.insert({device, report.deed == "SignIn" ? report.player : report.maker});
    if (report.isSent) m_Unsent.erase({device, report.player});
    for (const auto& [task, tune] : report.handedIn) m_HandedIn[Join(report.maker, "/", task)] = tune;
    m_Last[device] = report;
    Look(device, false);
    if (m_IsTogether) Watch(device);
    return report;
}

// Things of the other device that have turned up here are timed and struck off, then this device's
// new ones begin to wait. Won at minute 2 and seen at minute 2.5 makes 30 seconds.
void FamilyWalk::Watch(int device) {
    const FamilyReport& report = m_Last[device];
    std::erase_if(m_Won, [&](const auto& entry) {
        const auto& [thing, won] = entry;
        const bool isSeen = won.first != device && std::ranges::count(report.present, thing) > 0;
        if (isSeen) m_SecondsUntilSeen.push_back((m_PlayedMinutes - won.second) * 60);
        return isSeen;
    });
    for (const std::string& thing : report.stored) m_Won[thing] = {device, m_PlayedMinutes};
}

void FamilyWalk::Look(int device, bool isCaughtUp) {
    const std::string faults = m_Ledger.FaultOf(m_Last[device], isCaughtUp);
    if (faults.empty()) return;
    // The tunes go into the diary before the throw, so that it shows what was there beside what
    // was missing.
    for (const std::string& tune : m_Last[device].shelf) Note(Join("there is ", tune));
    throw std::runtime_error(Join(m_Last[device].player, " on device ", device, faults));
}

// ---- The server

void FamilyWalk::ChangeServer(const FamilyStep& step) {
    const std::string backup = m_Folder.Path() + "/backup";
    std::string& deed = m_Steps.back().deed;
    // Luck chooses the deed by its remainder and the task by the quotient: 15 gives TakeBack, as
    // 15 % 6 is 3, and the first task, as 15 / 6 % 2 is 0. HandOut stands twice and so comes twice
    // as often.
    if (deed.empty()) deed = std::array{BackUp, Restore, SetUpAnew, TakeBack, HandOut, HandOut}[step.luck % 6];
    if (deed == TakeBack || deed == HandOut) return Teach(deed, FamilyGame::Tasks[step.luck / 6 % 2]);
    if (deed == Restore && !fs::exists(backup)) return;
    Note(Join("server: ", deed));
    m_Server.ChangeData([&](const std::string& data) {
        const auto copy = [](const std::string& from, const std::string& to) {
            // The target is removed first, or files that the source lacks would survive in the
            // copy.
            fs::remove_all(to);
            fs::copy(from, to, fs::copy_options::recursive);
        };
        if (deed == BackUp) return copy(data, backup);
        fs::remove_all(data);
        fs::create_directories(data);
        if (deed == Restore) copy(backup, data);
    });
    if (deed == BackUp) return;
    // The server may lack what was sent since the backup, or everything, so the ledger is told and
    // the tunes handed in are no longer demanded. The class is then completed with whatever
    // accounts are missing.
    m_Ledger.SetServerBack();
    m_WasServerSetBack = true;
    m_HandedIn.clear();
    SetUpClass();
}

void FamilyWalk::SetUpClass() {
    const auto idOf = [&](const std::string& address) {
        const std::string known = m_Server.UserIdOf(address);
        return known.empty() ? m_Server.CreateAccount(address, FamilyGame::PupilPassword) : known;
    };
    // It must be asked before idOf creates the teacher's account. A restored server that has the
    // account keeps its tasks, and adding them again would double them.
    const bool isNew = m_Server.UserIdOf("kim@example.org").empty();
    m_Class.emplace(m_Server, idOf("kim@example.org"), FamilyGame::ClassName, FamilyGame::GroupCode);
    for (const std::string& pupil : FamilyGame::Pupils) m_Class->AddStudent(idOf(pupil + "@pupils.invalid"), pupil);
    if (!isNew) return;
    for (const std::string& task : FamilyGame::Tasks) m_Class->AddComposeTask(task);
}

// The teacher takes a task back, or hands it out anew, whoever is composing for it.
void FamilyWalk::Teach(const std::string& deed, const std::string& task) {
    Note(Join("the teacher: ", deed, " ", task));
    const JsonDocument copies = m_Server.Read(m_Class->Node() + "/collaboration");
    StoreChanges removals;
    for (const auto [id, copy] : copies.Root()) {
        if (copy["name"].Text() == task) removals.emplace(Join("collaboration/", id), std::nullopt);
    }
    // Copies of the task go whoever they belong to, so nobody's tune for it can be demanded any
    // more. The slash ties the match to the whole task name, as the keys read pupil/task.
    if (!removals.empty()) m_Server.Write(m_Class->Node(), removals);
    if (deed == HandOut) m_Class->AddComposeTask(task);
    std::erase_if(m_HandedIn, [&](const auto& entry) { return entry.first.ends_with("/" + task); });
}

void FamilyWalk::LookAtClass() {
    const JsonDocument copies = m_Server.Read(Join("studyGroups/", FamilyGame::ClassName, "/collaboration"));
    for (const auto& [task, tune] : m_HandedIn) {
        // An empty tune means that the answer to handing it in was lost, so either outcome is
        // right.
        if (tune.empty()) continue;
        bool isThere = false;
        for (const auto [id, copy] : copies.Root()) {
            for (const auto [field, value] : copy) isThere |= FamilyTunes::IsIn(tune, value.Text());
        }
        if (!isThere) throw std::runtime_error(Join("the class misses ", tune, " of ", task));
    }
}

// ---- The end

// While the other games are open as they are: what one of them has buried at the server is still in its own save.
void FamilyWalk::LookFromNewDevice() {
    if (m_WasServerSetBack || m_Ledger.Knows(FamilyGame::OtherAnna + " 0")) return;  // who lives on that device alone
    // After a long silence the game asks again within half a minute.
    for (const char* deed :
         {"Start", "ComeBack", "RaiseLine", "StoreSong", "GoToHub", "LeaveSchool", "GoHome", "Wait", "Wait", "Wait", "Wait"}) {
        for (const int device : {0, 1}) Ask({device, deed});
    }
    const auto isSent = [&](const std::string& child) {
        return !m_Unsent.contains({0, child}) && !m_Unsent.contains({1, child});
    };
    if (m_IsTogether && !isSent(m_Last[0].player)) throw std::runtime_error("what was done never reaches the server");
    // Device 0 is about to be wiped. If it holds something unsent of anybody's, that would be lost
    // for good, and the look is left out.
    if (std::ranges::any_of(Accounts, [&](const std::string& child) { return m_Unsent.contains({0, child}); })) return;
    Note("somebody gets a new device");
    m_IsTogether = false;
    m_WasShared[0] = false;
    m_Ledger.LoseDevice(0);
    Ask({0, "BeginAnew"});
    for (const std::string& child : Accounts) {
        // Device 1 may still hold something that a child hasn't sent, and the server can't be
        // blamed for lacking that.
        if (m_Ledger.Knows(child) && isSent(child)) LookAs(0, "SignIn", child, true);
    }
}

void FamilyWalk::CatchUp() {
    Note("everybody catches up");
    for (const int device : {0, 1}) GoHome(device);
    // In the first round each device sends what it has; device 0 is then still without what device
    // 1 sends after it. Completeness is therefore demanded in the second round.
    for (const bool isLast : {false, true}) {
        for (const int device : {0, 1}) CatchUp(device, isLast);
    }
    // The server alone has all of an account, for whoever gets a new device.
    m_Ledger.LoseDevice(0);
    Ask({0, "BeginAnew"});
    for (const std::string& child : Accounts) {
        if (m_Ledger.Knows(child)) LookAs(0, "SignIn", child, true);
    }
    LookAtClass();
}

// To the hub, online, at the server, on a device that nobody shares.
void FamilyWalk::GoHome(int device) {
    for (const char* deed : {"Crash", "Start", "RaiseLine", "EndSharing"}) Ask({device, deed});
    if (m_Last[device].isAway) Ask({device, "ChangeServer"});
    Look(device, m_Last[device].player.starts_with("guest"));  // whose things lie nowhere else
}

void FamilyWalk::CatchUp(int device, bool isLast) {
    const auto look = [&](std::string_view deed, std::string_view player) { LookAs(device, deed, player, isLast); };
    const std::string stranger = FamilyGame::OtherAnna + Join(" ", device);
    // This account lives at the device's own backend, so the device goes there for the look and
    // comes back for the others.
    if (m_Ledger.Knows(stranger)) {
        Ask({device, "ChangeServer"});
        look("SignIn", FamilyGame::OtherAnna);
        Ask({device, "ChangeServer"});
    }
    for (const std::string& child : Accounts) {
        if (m_Ledger.Knows(child)) look("SignIn", child);
    }
    // Pupils of a shared device are visited one after the other, with a restart between them, and
    // the sharing ends so that the next visit finds the device as this one did.
    if (!m_WasShared[device]) return;
    look("Share", FamilyGame::Pupils[0]);
    Ask({device, "Quit"});
    look("Start", FamilyGame::Pupils[1]);
    Ask({device, "EndSharing"});
}

void FamilyWalk::LookAs(int device, std::string_view deed, std::string_view player, bool isCaughtUp) {
    Ask({device, std::string(deed)}, player);
    Ask({device, "Wait"});
    const std::string& signedIn = m_Last[device].player;
    // The start of the name is enough, as the other Anna is known with her device's number behind
    // it.
    if (!signedIn.starts_with(player)) throw std::runtime_error(Join(player, " can't sign in on device ", device));
    Look(device, isCaughtUp);
}

void FamilyWalk::Note(std::string_view deed) {
    m_Diary.emplace_back(deed);
    if (m_Diary.size() > DiaryLength) m_Diary.pop_front();
}
