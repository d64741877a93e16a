#pragma once

#include <optional>
#include <random>

#include "tests/driver/family/family_report.h"
#include "tests/driver/player.h"

class Interruptions;

// One device of the family, and whoever plays on it. It runs in a process of its own, so that two play at the same time.
class FamilyGame {
public:
    inline static const std::array<std::string, 2> Pupils{"Chloé", "Daniel"};
    inline static const std::string Teacher = "Kim";
    inline static const std::array<std::string, 2> Tasks{"Rain", "Snow"};  // of the class, to compose
    inline static const std::array<std::string, 2> Drafts{"Wind", "Fog"};  // the teacher's, which nobody gets
    // She plays only without the server, where Anna's address is free.
    inline static const std::string OtherAnna = "the other Anna";
    static constexpr std::string_view LookOn = "LookOn";  // the deed of whoever has a game open while the other one plays
    static constexpr const char *PupilPassword = "rainbow42", *ClassName = "Class 3b", *GroupCode = "K7M2QX";

    FamilyGame(int number, std::string folder);

    FamilyReport Do(const FamilyOrder& order);  // a deed, and what has come of it

private:
    class Line;
    struct OpenedScreen;
    static const std::vector<OpenedScreen> Screens;
    static const OpenedScreen* FindScreen();  // that is open
    struct Deed;
    static const std::vector<Deed> Deeds;

    enum EPlace {
        Off = 1,
        Background = 2,
        Hub = 4,
        Composer = 8,
        Naming = 16,   // the song that is about to be saved
        Screen = 32,   // over the hub
        Afield = 64,   // on a map or in a puzzle
        Asked = 128,   // who plays, on a pupil's device on which nobody is signed in
        School = 256,  // the class's compose tasks, or one of them
        InUse = 508
    };
    EPlace Place() const;
    bool CanDo(const Deed& deed) const;
    const Deed& ChooseDeed(bool isTogether);

    void Act(const FamilyOrder& order);
    void LiveUntil(DateTime now);
    void LookForInterruption();
    void Report();

    // ---- The device
    void Start();
    void Quit();
    void Crash();
    void BeginAnew();  // as a new device
    void PutAway();
    void ComeBack();
    void TurnLine();
    void RaiseLine();
    void Sleep();         // for up to a day, also with the game open
    void ChangeServer();  // between the one that all share and the backend inside the game
    void Share();         // with a class, whose pupils sign in at each start; or ends that
    void Wait();
    void CloseMessages();
    void Settle();  // until nothing loads or connects any more
    static bool IsBusy();

    // ---- Whoever plays
    void SignIn();
    void SignOut();
    void SignInPupil();
    std::string Owner();                        // of the save on this device
    bool Sees(std::string_view control) const;  // and could tap it
    std::string NameOf(const std::string& address, const std::string& password) const;

    // ---- The composer
    void OpenComposer();
    void WriteTune();
    void ChangeLength();
    void KeepNotes();  // what was just written is old enough to outlive a kill
    void SaveSong();
    void AskForName();
    void LeaveComposer();
    void EndVisit();
    void StoreSong();
    std::string NameForSong(bool mayBeTaken);
    void OpenTask();
    void TakeRole();
    void OpenTaskPopUp();
    void LeaveSchool();
    void LeaveTask();
    void EndTask();

    // ---- The hub
    void OpenScreen();
    void CloseScreen();
    void GoAfield();  // to a map, or into a puzzle
    void GoHome();
    void TidyLibrary();
    void RenameSong();
    void SaveAgain();  // twice, a song that hasn't changed
    void WinStars();
    void Earn();
    void Spend();

    std::vector<std::string> PresentThings() const;
    std::vector<std::string> Shelf() const;
    std::string New(std::string_view kind) { return Join(kind, " ", ++m_Report.lastThing); }
    int Below(int end) { return static_cast<int>(m_Random() % end); }
    void Note(std::string_view deed);

    // What was written in the last two seconds, and what it was made of.
    struct FreshNotes {
        std::string tune, before;
        bool isBeforeStored = false;  // in the library
    };

    Player m_Player;
    const int m_Number;
    const std::string m_Folder;
    std::string m_Server;  // its address
    std::mt19937 m_Random;
    FamilyReport m_Report;
    std::string m_Wanted;                    // the player of the order
    std::string m_Other;                     // on the other device
    std::string m_Pupil;                     // who plays on the shared device
    const OpenedScreen* m_Screen = nullptr;  // over the hub
    Ref<Interruptions> m_Interruptions;
    std::optional<FreshNotes> m_Fresh;
    std::map<std::string, std::string> m_Names;  // of players, by their ids at all backends
    bool m_IsOff = true, m_IsPaused = false, m_IsAway = false;
    bool m_IsLineUp = true, m_AreAnswersLost = false;  // what is asked then has its effect
    bool m_MayBeKilled = false;                        // also in the middle of a deed
};
