#include "tests/driver/family/family_ledger.h"

#include <algorithm>

#include "engine/data/log.h"
#include "tests/driver/family/family_game.h"

namespace {
bool IsGuest(const std::string& player) { return player.starts_with("guest"); }
}  // namespace

void FamilyLedger::Enter(int device, const FamilyReport& report) {
    using enum EState;
    const FamilyReport before = std::exchange(m_Last[device], report);
    // A guest's save goes on as that of the account that signs in.
    if (IsGuest(before.player) && !IsGuest(report.player) && !report.isShared) TakeOver(before.player, report.player);

    Belongings& own = m_Belongings[report.player];
    const auto mark = [&](const std::vector<std::string>& things, EState state) {
        for (const std::string& thing : things) {
            if (thing.empty()) continue;
            m_Makers.emplace(thing, report.player);
            own.things[thing] = state;
        }
    };
    mark(report.made, Made);
    const auto outgrow = [&](const std::vector<std::string>& things, EState state) {
        for (const std::string& thing : things) {
            const auto known = own.things.find(thing);
            if (known != own.things.end() && known->second != Stored) known->second = state;
        }
    };
    outgrow(report.outgrown, Gone);
    outgrow(report.reworked, Doubtful);
    mark(report.takenAway, Gone);
    mark(report.handedIn, Gone);
    mark(report.stored, Stored);
    mark(report.doubtful, Doubtful);
    for (const int currency : {0, 1}) own.purse[currency] += report.earned[currency] - report.spent[currency];
}

void FamilyLedger::TakeOver(const std::string& guest, const std::string& player) {
    const Belongings guests = std::exchange(m_Belongings[guest], {});
    Belongings& own = m_Belongings[player];
    own.things.insert(guests.things.begin(), guests.things.end());
    for (const int currency : {0, 1}) own.purse[currency] += guests.purse[currency];
    for (auto& [thing, maker] : m_Makers) maker = maker == guest ? player : maker;
}

std::string FamilyLedger::FaultOf(const FamilyReport& report, bool isCaughtUp) {
    std::string faults;
    std::map<std::string, int> present;
    for (const std::string& thing : report.present) {
        ++present[thing];
        const auto maker = m_Makers.find(thing);
        if (maker != m_Makers.end() && maker->second != report.player) faults += Join(" has ", thing, " of ", maker->second, ",");
    }
    if (!isCaughtUp) return faults;

    Belongings& own = m_Belongings[report.player];
    for (const auto& [thing, state] : own.things) {
        const int count = present[thing];
        const bool isKept = state == EState::Made || state == EState::Stored;
        if (isKept && count == 0) faults += Join(" misses ", thing, ",");
        if (state == EState::Gone && count > 0) faults += Join(" has ", thing, " again,");
        if (count > 1) faults += Join(" has ", thing, " ", count, " times,");
    }
    for (const int currency : {0, 1}) {
        const int balance = report.purse[currency], due = std::max(0, report.starter[currency] + own.purse[currency]);
        if (!own.isPurseOpen && balance != due)
            faults += Join(" has ", balance, currency ? " diamonds" : " coins", " for ", due, ",");
        own.purse[currency] = balance - report.starter[currency];
    }
    own.isPurseOpen = false;
    return faults;
}

void FamilyLedger::LosePupils() {
    for (auto& [player, own] : m_Belongings) {
        if (std::ranges::count(FamilyGame::Pupils, player) == 0) continue;
        for (auto& [thing, state] : own.things) {
            const auto holds = [&](const FamilyReport& last) {
                return last.player == player && std::ranges::count(last.present, thing) > 0;
            };
            if (std::ranges::none_of(m_Last, holds)) state = EState::Doubtful;
        }
        own.isPurseOpen = true;
    }
}
