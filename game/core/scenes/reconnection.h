#pragma once

#include <vector>

#include "game/core/util/table_row.h"

// The turns of a reconnection: each thing that it does goes through the rows in this order.
// clang-format off
enum class EReconnection {
    // What may stand on the screen
    BlockerMask, PopUps, HubPages, MissionProgress, GroupPopUps, Library, HintBubble, MessageBox, ParentAgeGate, ExperienceBar,
    FrontLoadingFader, CurrencyReward, PopUpFader, ConnectorOverlay, UnderageSignIn, ProfileButton, ProfileScreen, Settings,
    // Data, from the save and from the backend
    Missions, DailyChallenge, Instruments, SongTemplates, UserSongs, SongPreviews, SongSelection, ErrorReport,
    PlayerName, PracticeRuns, SongProgress, StudyGroups, SignInEmail, AccountScreen, PracticeMode, Profile, LogInDate, TrophyRoad,
    MissionsReady, PrivateStudyMode,
};
// clang-format on

// One subsystem's share. All but `turn` may be left out.
struct Reconnection {
    EReconnection turn;
    void (*goOffline)() = nullptr;    // the line has gone
    void (*comeBack)() = nullptr;     // the line is back, and the sign-in still holds: none of the following but `show` is done
    bool (*wantsReload)() = nullptr;  // the screen is to be loaded anew, also where the save is the same or the line has gone
    void (*load)() = nullptr;         // the save has changed: makes anew what is made of it, while any screen goes on
    void (*close)() = nullptr;        // at once, behind the cover, before the screen is loaded anew
    void (*refresh)() = nullptr;      // the try is over
    bool (*isBusy)() = nullptr;       // with its refresh; the next one waits
    bool needsSignIn = false;         // both are left out where nobody is signed in
    void (*show)() = nullptr;         // only in the hub: what is open there shows what has come
};

// Puts a row into the table. It stands in the subsystem's own .cpp, in an unnamed namespace:
//     const ReconnectionRow reconnection({.turn = EReconnection::ParentAgeGate,
//                                         .close = [] { ParentAgeGate::Instance()->ForceClose(); }});
// A PopUpController and a HubPage are closed without one.
class ReconnectionRow : public TableRow<Reconnection> {
public:
    using TableRow::TableRow;

    static std::vector<Reconnection> InOrder();
    static void Do(void (*Reconnection::*share)());  // of every row that has one
};
