#include "tests/driver/family/family_ledger.h"

#include <algorithm>

#include "engine/data/log.h"
#include "tests/driver/family/family_game.h"

namespace {
bool IsGuest(const std::string& player) { return player.starts_with("guest"); }
}  // namespace

void FamilyLedger::Enter(int device, const FamilyReport& report) {
    using enum EState;
    // A guest's save goes on as that of the account that signs in.
    std::string& last = m_LastPlayers[device];
    const auto follow = [&](const std::string& player) {
        if (IsGuest(last) && !IsGuest(player) && !report.isShared) TakeOver(last, player);
        last = player;
    };
    follow(report.maker);
    Belongings& own = m_Belongings[report.maker];
    const auto mark = [&](const std::vector<std::string>& things, EState state) {
        for (const std::string& thing : things) {
            if (thing.empty()) continue;
            m_Makers.emplace(thing, report.maker);
            own.things[thing] = state;
        }
    };
    const auto change = [&](const std::vector<std::string>& things, EState from, EState to) {
        for (const std::string& thing : things) {
            const auto known = own.things.find(thing);
            if (known != own.things.end() && known->second == from) known->second = to;
        }
    };
    mark(report.made, Made);
    change(report.outgrown, Made, Gone);
    change(report.reworked, Made, Doubtful);
    // A version that has become an own song on one device may stay, though another device has gone on with it.
    change(report.outgrown, Aside, Doubtful);
    change(report.reworked, Aside, Doubtful);
    change(report.laidAside, Gone, Doubtful);
    if (report.maker == report.player) change(report.ownSongs, Made, Aside);
    m_Published.insert(report.published.begin(), report.published.end());
    for (const std::string& tune : report.published) m_PublishedOn.emplace(device, tune);
    for (const std::string& tune : report.published) m_Publishers.emplace(report.maker, tune);
    change(report.published, Gone, Doubtful);  // another device had replaced it before
    // One that another device has saved once more since it was heard of there comes back: who saves it wants it.
    const auto mayReturn = [&](const std::string& tune) { return m_SavedAgain.contains({1 - device, tune}); };
    // And one that was saved unchanged, after another device had changed it, gives way to what came of it there.
    std::vector<std::string> outdated;
    for (const std::string& tune : report.stored) {
        const auto known = own.things.find(tune);
        const bool isOutdated = known != own.things.end() && (known->second == Gone || known->second == Doubtful);
        if (isOutdated && std::ranges::count(report.replaced, tune) > 0) outdated.push_back(tune);
    }
    for (const std::string& tune : report.replaced) mark({tune}, m_Published.contains(tune) || mayReturn(tune) ? Doubtful : Gone);
    for (const std::string& tune : report.outgrown) {
        if (m_Published.contains(tune)) change({tune}, Gone, Doubtful);
    }
    // One that was deleted by a device that didn't know that others see it comes back: or nobody could take it back.
    const auto mayBeOut = [&](const std::string& tune) {
        return m_PublishedOn.contains({1 - device, tune}) || (report.isAway && m_Published.contains(tune));
    };
    for (const std::string& tune : report.takenAway) mark({tune}, mayBeOut(tune) || mayReturn(tune) ? Doubtful : Gone);
    for (const auto& [task, tune] : report.handedIn) {
        // What was handed in before becomes an own song, unless this has come of it.
        change({std::exchange(m_HandedIn[Join(report.maker, "/", task)], tune)}, Gone, Doubtful);
        mark({tune}, Gone);
    }
    // The other device may have gone on with these: one that is saved again, and one that a pause had stored before.
    for (const std::string& tune : report.stored) {
        const auto known = own.things.find(tune);
        const bool wasAside = known != own.things.end() && known->second == Aside;
        if (wasAside || std::ranges::count(report.replaced, tune) > 0) m_SavedAgain.emplace(device, tune);
    }
    mark(report.stored, Stored);
    mark(outdated, Doubtful);
    for (const auto* songs : {&report.stored, &report.published}) {
        for (const std::string& tune : *songs) own.names.erase(tune);
    }
    for (const auto& [tune, names] : report.renamed) {
        own.names[tune].erase(names[0]);  // unless another device has renamed it, too, and this one hasn't heard of it
        own.names[tune].insert(names[1]);
    }
    // The other device may have saved one under another name, and either holds.
    std::erase_if(own.names, [&](const auto& entry) { return mayReturn(entry.first); });
    if (report.isAway) {
        own.names.clear();  // each backend knows another one
        own.awayOn.insert(device);
        // A task's tune is an own song there, also where the other device hands it in.
        for (const auto& [task, tune] : m_HandedIn) change({tune}, Gone, Doubtful);
    }
    mark(report.doubtful, Doubtful);
    for (const int currency : {0, 1}) {
        own.purse[currency] += report.earned[currency] - report.spent[currency];
        if (report.earned[currency] || report.spent[currency]) own.missing[currency] = own.missing[currency].value_or(0);
    }
    follow(report.player);
    m_Belongings[report.player];  // known from now on
}

void FamilyLedger::TakeOver(const std::string& guest, const std::string& player) {
    const Belongings guests = std::exchange(m_Belongings[guest], {});
    Belongings& own = m_Belongings[player];
    own.things.insert(guests.things.begin(), guests.things.end());
    for (const int currency : {0, 1}) {
        if (!guests.missing[currency]) continue;
        // What a guest has spent beyond its earnings was of its own starter pack. The account has the fuller of the two.
        const int missing = std::max(0, -guests.purse[currency]);
        own.purse[currency] += guests.purse[currency] + missing;
        own.missing[currency] = std::min(missing, own.missing[currency].value_or(missing));
    }
    for (auto& [thing, maker] : m_Makers) maker = maker == guest ? player : maker;
}

std::string FamilyLedger::FaultOf(const FamilyReport& report, bool isCaughtUp) {
    std::string faults;
    std::map<std::string, int> present;
    for (const std::string& thing : report.present) {
        ++present[thing];
        const auto maker = m_Makers.find(thing);
        // To a server that was set back, the device's guest is still the one who has published it.
        if (m_WasServerSetBack && m_Publishers.contains({report.player, thing})) continue;
        // One that was killed while it signed in is known by its next start.
        if (!isCaughtUp && maker != m_Makers.end() && IsGuest(maker->second)) continue;
        if (maker != m_Makers.end() && maker->second != report.player) faults += Join(" has ", thing, " of ", maker->second, ",");
    }
    if (!isCaughtUp) return faults;

    Belongings& own = m_Belongings[report.player];
    for (const auto& [thing, state] : own.things) {
        const int count = present[thing];
        const bool isKept = state != EState::Gone && state != EState::Doubtful;
        if (isKept && count == 0) faults += Join(" misses ", thing, ",");
        if (state == EState::Gone && count > 0) faults += Join(" has ", thing, " again,");
        const bool mayBeAtTask = own.awayOn.size() == 2 && std::ranges::count(report.ownSongs, thing) == 1;
        if (count > (mayBeAtTask ? 2 : 1)) faults += Join(" has ", thing, " ", count, " times,");
        const auto names = own.names.find(thing);
        const auto shown = report.names.find(thing);
        const bool isNamed = state == EState::Stored && names != own.names.end() && shown != report.names.end();
        if (isNamed && !names->second.contains(shown->second)) faults += Join(" calls ", thing, " ", shown->second, ",");
    }
    for (const int currency : {0, 1}) {
        const int balance = report.purse[currency];
        const auto starter = [&] { return report.starter[currency] - own.missing[currency].value_or(0); };
        const auto due = [&] { return std::max(0, starter() + own.purse[currency]); };
        if (balance != due()) own.missing[currency] = 0;  // another device may have begun with a whole pack
        if (balance != due()) faults += Join(" has ", balance, currency ? " diamonds" : " coins", " for ", due(), ",");
        own.purse[currency] = balance - starter();
    }
    return faults;
}

void FamilyLedger::LoseDevice(int device) {
    m_Belongings.erase(Join("guest ", device));
    m_LastPlayers[device].clear();
}

void FamilyLedger::SetServerBack() {
    m_WasServerSetBack = true;
    for (auto& [player, own] : m_Belongings) {
        own.names.clear();
        // A backup shows others again what was taken back since, so its author gets it, too.
        for (auto& [thing, state] : own.things) {
            if (state == EState::Gone && m_Published.contains(thing)) state = EState::Doubtful;
        }
    }
}
