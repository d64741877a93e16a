/*
 * Changes an amount in the save together with its device counts, and unites two copies of it.
 * Change and Give build a Purse from the new balance and the stored counts, then Keep writes both.
 */
#include "game/core/save/purse.h"

#include "game/core/save/save_manager.h"
#include "game/core/save/saved.h"

namespace {
constexpr std::string_view In = "in", Out = "out";  // stored
}

int64_t Purse::Moved() const { return counts.Sum(In) - counts.Sum(Out); }

// What lay in it before anybody counted is told by the rest of the balance.
void Purse::Unite(const Purse& other) {
    if (!other.balance) return;
    const int64_t before = *other.balance - other.Moved();
    // Must be worked out before the counts are united, as Moved changes then. Balance 120 with 20
    // in, and 90 with 10 out on another device, both began at 100; united they give 110.
    const int64_t first = balance ? std::max(*balance - Moved(), before) : before;
    counts.Unite(other.counts);
    balance = std::max<int64_t>(first + Moved(), 0);
}

void Purse::PayFromStarterPack() {
    // Counts only rise, so a debt is met by raising "in": 20 in and 50 out adds 30.
    if (Moved() < 0) counts.Add(In, -Moved());
}

void Purse::Change(std::string_view key, int balance, int64_t amount) {
    Purse purse{balance + amount, DeviceCounts::Beside(key)};
    purse.counts.Add(amount < 0 ? Out : In, std::abs(amount));
    purse.Keep(key);
}

void Purse::Give(std::string_view key, int balance, int amount, std::string_view gift) {
    Purse purse{int64_t{balance} + amount, DeviceCounts::Beside(key)};
    purse.counts.AddOnce(In, gift, amount);
    purse.Keep(key);
}

Purse Purse::Of(std::string_view key) {
    const SaveManager& save = *SaveManager::Instance();
    Purse purse{.balance = {}, .counts = DeviceCounts::Beside(key)};
    if (const auto balance = Saved::Parse<int>(save.FetchData(key))) purse.balance = *balance;
    return purse;
}

// The balance first: the two travel to the record together.
void Purse::Keep(std::string_view key) const {
    constexpr int64_t Most = std::numeric_limits<int>::max(), Least = std::numeric_limits<int>::min();
    // Clamped so that Of can read it as an int.
    if (balance) SaveManager::Instance()->SaveData(key, Join(std::clamp(*balance, Least, Most)));
    counts.KeepBeside(key);
}
