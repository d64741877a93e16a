#pragma once

#include <map>
#include <set>

#include "tests/driver/family/family_report.h"

// What each of the family has made and earned, on whichever device and at whichever server.
class FamilyLedger {
public:
    void Enter(int device, const FamilyReport& report);

    bool Knows(const std::string& player) const { return m_Belongings.contains(player); }

    // What is wrong with what a device shows; empty for nothing. At any time there must be nobody else's things, and once
    // everybody has caught up all that the player has, once.
    std::string FaultOf(const FamilyReport& report, bool isCaughtUp);

    void SetServerBack();         // it has lost what it knew, but each device still has what was played there
    void LoseDevice(int device);  // and what its guest had

private:
    enum class EState { Made, Aside, Stored, Gone, Doubtful };
    struct Belongings {
        std::map<std::string, EState> things;
        std::map<std::string, std::set<std::string>> names;  // that a tune may have by now; where nobody can tell, there is none
        std::array<int, 2> purse{};                          // earned less spent
        std::array<std::optional<int>, 2> missing;  // from the starter pack, since a guest had spent it; none: no purse yet
        // Without the server there is no class, and a task's tune becomes an own song. Once that has happened on both devices,
        // the task may have it, too.
        std::set<int> awayOn;
    };
    void TakeOver(const std::string& guest, const std::string& player);

    std::map<std::string, Belongings> m_Belongings;  // by player
    std::set<std::string> m_Published;
    std::set<std::pair<int, std::string>> m_PublishedOn;         // which device
    std::set<std::pair<std::string, std::string>> m_Publishers;  // player, also a guest who has an account since, and thing
    bool m_WasServerSetBack = false;
    std::set<std::pair<int, std::string>> m_SavedAgain;  // which others may know already, on which device
    std::map<std::string, std::string> m_Makers;         // by thing
    std::map<std::string, std::string> m_HandedIn;       // by player and task: the last one
    std::array<std::string, 2> m_LastPlayers;            // by device
};
