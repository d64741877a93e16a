#pragma once

#include <array>
#include <deque>
#include <random>
#include <set>

#include "tests/driver/child_process.h"
#include "tests/driver/player.h"

// A family at random: two children with accounts, guests and a class's pupils take turns on two devices. Games are killed,
// lines go, and the server is set up anew, restored from a backup, or left for a device's own backend. Beside it stands what
// each of them has made and earned: it throws where some of that is missing in the end, or has reached somebody else.
class FamilyWalk {
public:
    FamilyWalk(Player& player, int seed);
    FamilyWalk(const FamilyWalk&) = delete;
    ~FamilyWalk();

    void Play(int deeds);

    const std::deque<std::string>& Diary() const { return m_Diary; }  // the last things that happened

private:
    class Line;
    using Things = std::set<std::string>;
    struct Belongings {
        Things things;
        std::array<std::set<int>, 2> purses;  // of coins and diamonds: what each device had after its last change
    };
    struct Device {
        std::string owner;  // of the save on it
        Belongings left;    // at the end of its last run
        bool isSignedIn = false, isAway = false, hasBeenAway = false, hasBeenShared = false;
    };

    // ---- Deeds
    void DoAnything();
    void Compose();
    void EndVisit(const std::string& tune, const std::string& before, bool wasSaved);
    void TidyLibrary();
    void WorkOnTask();
    void WinStars();
    void ChangePurse(int amount);
    void TurnLine();
    void Share();
    void ChangeServer();

    // ---- Devices and players
    void Start(int device, bool isKill);
    void Arrive();
    void SignIn(const std::string& child);
    void SignOut();
    void SignInPupil();
    void CatchUp();  // all devices and players, and looks whether anything is missing
    void CatchUp(const std::string& child, bool isLast);

    // ---- What there must be
    std::string Owner();
    Belongings& Own();
    Belongings Present();  // on this device
    void LookWhatIsLeft();
    void Keep(const std::string& thing);
    void Forget(const std::string& thing) { Own().things.erase(thing); }
    void LookForStrangers();
    void LookForLosses();
    void LoseServer(std::map<std::string, Belongings> backup);

    std::string Server() const { return m_Folder.Path() + "/server"; }
    std::string New(std::string_view kind) { return Join(kind, " ", ++m_LastThing); }
    int Below(int end) { return static_cast<int>(m_Random() % end); }
    void Note(std::string_view deed);

    Player& m_Player;
    const TemporaryFolder m_Folder;
    std::mt19937 m_Random;
    std::deque<std::string> m_Diary;
    std::array<Device, 2> m_Devices;
    int m_Device = 0, m_LastThing = 0, m_ServerNumber = 0;
    bool m_IsLineUp = true;
    std::string m_Pupil, m_NextPupil;                // whose turn it is on a shared device
    std::map<std::string, std::string> m_Names;      // of players, by their ids at all backends
    std::map<std::string, Belongings> m_Belongings;  // by name
    std::map<std::string, Belongings> m_Backup;
    std::map<std::string, std::string> m_Makers;  // by thing
};
