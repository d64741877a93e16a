#pragma once

#include <deque>

#include "tests/driver/child_process.h"
#include "tests/driver/classroom.h"
#include "tests/driver/family/family_ledger.h"
#include "tests/driver/process_copy.h"
#include "tests/driver/test_backend.h"

// A deed of somebody's on a device, or of the server's administrator.
struct FamilyStep {
    static constexpr int Server = 2;

    int device = 0;
    std::string deed;  // empty for any; else it is left out where it isn't possible
    int luck = 0;
};

// A family at random: two children with accounts, guests and a class play on two devices, in turns and at the same
// time, often on one account. Games are killed, lines go, and the server is set up anew, restored from a backup, or left for a
// device's own backend. Beside it stands a ledger of what each of them has made and earned: it throws where some of that is
// missing in the end, is there twice, or has reached somebody else.
class FamilyWalk {
public:
    // Together: a pupil or the teacher plays on both for as long as it goes on, and neither game may be interrupted by the other.
    enum class EKind { Any, Together };

    static std::vector<FamilyStep> AnySteps(int seed, int count, EKind kind = EKind::Any);

    explicit FamilyWalk(EKind kind = EKind::Any);

    void Play(const std::vector<FamilyStep>& steps);

    const std::vector<FamilyStep>& Steps() const { return m_Steps; }                   // as they were done
    const std::deque<std::string>& Diary() const { return m_Diary; }                   // the last things that happened
    float PlayedMinutes() const { return m_PlayedMinutes; }                            // without nights
    const std::vector<float>& SecondsUntilSeen() const { return m_SecondsUntilSeen; }  // on the other device, for what was won

private:
    FamilyReport Ask(const FamilyStep& step, std::string_view player = {});
    void BeginTogether(const std::string& player);
    void Watch(int device);  // what has come from the other one
    void Look(int device, bool isCaughtUp);
    void ChangeServer(const FamilyStep& step);
    void SetUpClass();
    void Teach(const std::string& deed, const std::string& task);
    void LookAtClass();        // it must have what was handed in
    void LookFromNewDevice();  // at what the server alone has, while nobody has caught up
    void CatchUp();            // all devices and players, and looks whether anything is missing
    void GoHome(int device);
    void CatchUp(int device, bool isLast);
    void LookAs(int device, std::string_view deed, std::string_view player, bool isCaughtUp);
    void Note(std::string_view deed);

    const EKind m_Kind;
    const TemporaryFolder m_Folder;
    std::array<LivingCopy, 2> m_Games;  // made before the server has threads
    TestBackend m_Server{EBackendKind::ServerOnSqlite};
    std::optional<Classroom> m_Class;
    FamilyLedger m_Ledger;
    std::array<FamilyReport, 2> m_Last;
    std::array<bool, 2> m_WasShared{};
    std::map<std::string, std::string> m_HandedIn;   // the latest tune, by pupil and task
    std::set<std::pair<int, std::string>> m_Unsent;  // on which device lies something of whom that the server may lack
    bool m_WasServerSetBack = false;
    std::vector<FamilyStep> m_Steps;
    std::deque<std::string> m_Diary;
    int m_LastThing = 0;
    int64_t m_Ticks = 0;
    bool m_IsTogether = false;                           // by now
    std::map<std::string, std::pair<int, float>> m_Won;  // what the other one hasn't seen yet: on which device, and when
    std::vector<float> m_SecondsUntilSeen;
    float m_PlayedMinutes = 0;
};
