/*
 * Keeps the player's level, currencies, debts and hearts, and runs the timer that refills hearts.
 * Amounts are read from the store at each call and bounded on the way out, while coins, diamonds
 * and debts change through Purse, which is handed the present amount and the difference. Only the
 * heart timer has state in memory: LoadHeartTimer fetches it, ActivateHeartTimer starts or stops
 * it by the number of hearts, and SetHeartTimerFinished pays out and starts it again.
 */
#include "game/core/save/wallet_save.h"

#include <climits>

#include "game/core/context/tuner.h"
#include "game/core/save/purse.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/saved.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"

namespace {
constexpr std::string_view StudyGift = "StudyPack";  // stored

// Callers widen to 64 bits before they add or negate, so the sum can't overflow before it is cut
// to the range of int.
int Clamped(int64_t amount) { return static_cast<int>(std::clamp<int64_t>(amount, INT_MIN, INT_MAX)); }
int MostHearts() { return Tuner::Instance()->playerHeartsMax; }
TimeSpan HeartInterval() { return TimeSpan::FromMinutes(Tuner::Instance()->playerHeartRefillMinutes); }

// A debt never goes below zero: with 30 owed, a value of -50 passes on only -30. With nothing
// owed, a negative value changes nothing and Purse isn't called.
void AddDebt(const Saved& debt, int value) {
    const int owed = debt.Int();
    if (std::max(Clamped(int64_t{owed} + value), 0) != owed) Purse::Change(debt.Key(), owed, std::max(value, -owed));
}
}  // namespace

int WalletSave::PlayerLevel() const { return std::max(1, Saved("PlayerLevel").Int()); }
int WalletSave::PlayerExp() const { return std::max(0, Saved("PlayerExp").Int()); }
void WalletSave::SavePlayerLevel(int level) { Saved("PlayerLevel").Set(level); }
void WalletSave::SavePlayerExp(int exp) { Saved("PlayerExp").Set(exp); }

int WalletSave::OwedExp() const { return Saved("OwedExp").Int(); }
int WalletSave::OwedDiamonds() const { return Saved("OwedDiamonds").Int(); }
void WalletSave::AddOwedExp(int value) { AddDebt(Saved("OwedExp"), value); }
void WalletSave::AddOwedDiamonds(int value) { AddDebt(Saved("OwedDiamonds"), value); }

// Derives the level from the experience, upwards or downwards. If level 2 needs 100 and level 3
// needs 250, then 120 passes the first check, fails the second and gives level 2. Without
// experience, or at a requirement of 0, the stored level stays.
void WalletSave::ValidatePlayerLevel() {
    const PlayerDataManager& levels = *PlayerDataManager::Instance();
    const int exp = PlayerExp();
    for (int level = 1; exp >= 1 && level < levels.LevelUpDataCount(); ++level) {
        const int neededForNext = levels.GetRequiredExp(level + 1);
        if (neededForNext == 0) return;
        if (exp >= neededForNext) continue;
        if (level != PlayerLevel()) SavePlayerLevel(level);
        return;
    }
}

int WalletSave::PlayerStars() const { return std::max(0, Saved("PlayerStars").Int()); }
int WalletSave::PlayerCoins() const {
    // The starter pack counts only until an amount is stored; a stored 0 stays 0.
    return std::max(0, Saved("PlayerCoins").Find<int>().value_or(Tuner::Instance()->starterPackCoins));
}

int WalletSave::PlayerDiamonds() const {
    return std::max(0, Saved("PlayerDiamonds").Find<int>().value_or(Tuner::Instance()->starterPackDiamonds));
}

void WalletSave::AddPlayerStars(int value) { Saved("PlayerStars").Set(Clamped(int64_t{PlayerStars()} + value)); }
void WalletSave::AddPlayerCoins(int value) { Purse::Change("PlayerCoins", PlayerCoins(), value); }
void WalletSave::RemovePlayerCoins(int value) { Purse::Change("PlayerCoins", PlayerCoins(), -int64_t{value}); }
void WalletSave::RemovePlayerDiamonds(int value) { Purse::Change("PlayerDiamonds", PlayerDiamonds(), -int64_t{value}); }

// The trophy road hears of diamonds gained, not of those spent.
void WalletSave::AddPlayerDiamonds(int value) {
    Purse::Change("PlayerDiamonds", PlayerDiamonds(), value);
    TrophyRoadManager::Instance()->SetGemsAcquired(value);
}

bool WalletSave::IsReceivedStarterPackStudyMode() const { return Saved("ReceivedStarterPackStudyMode").Flag(); }
void WalletSave::SetReceivedStarterPackStudyMode() { Saved("ReceivedStarterPackStudyMode").Set(true); }

void WalletSave::RefreshStudyModeStarterPack() {
    if (!SaveManager::Instance()->IsStudyModeEnabled() || IsReceivedStarterPackStudyMode()) return;
    // Set before the gifts, so a later call can't give them twice. With study mode off the flag
    // stays unset, and the gift can still come later.
    SetReceivedStarterPackStudyMode();
    const int coins = Tuner::Instance()->GetStarterPackIncreaseStudyModeCoins();
    const int gems = Tuner::Instance()->GetStarterPackIncreaseStudyModeDiamonds();
    if (coins > 0) Purse::Give("PlayerCoins", PlayerCoins(), coins, StudyGift);
    if (gems <= 0) return;
    Purse::Give("PlayerDiamonds", PlayerDiamonds(), gems, StudyGift);
    TrophyRoadManager::Instance()->SetGemsAcquired(gems);
}

int WalletSave::PlayerHearts() const {
    // No entry means full hearts, and a lowered maximum takes effect at once. The maximum must not
    // be negative, since clamp needs its bounds in order.
    return std::clamp(Saved("PlayerHearts").Find<int>().value_or(MostHearts()), 0, MostHearts());
}
bool WalletSave::IsFullHearts() const { return PlayerHearts() == MostHearts(); }
void WalletSave::ResetPlayerHearts() { Saved("PlayerHearts").Set(MostHearts()); }

void WalletSave::AddPlayerHearts(int value) {
    Saved("PlayerHearts").Set(std::min(Clamped(int64_t{PlayerHearts()} + value), MostHearts()));
}

// Doesn't start the timer; that takes a call of ActivateHeartTimer afterwards.
void WalletSave::RemovePlayerHearts(int value) {
    Saved("PlayerHearts").Set(std::max(Clamped(int64_t{PlayerHearts()} - value), 0));
}

void WalletSave::LoadHeartTimer() {
    const auto due = Saved("HeartIncreaseTime").Find<DateTime>();
    m_HeartIncreaseTime = due.value_or(Clock::UtcNow());
    // Set before the call below, so that the timer counts as already running and keeps its stored
    // time instead of starting a full interval at each launch.
    m_HeartTimerEnabled = due && !IsFullHearts();
    if (m_HeartTimerEnabled) ActivateHeartTimer();
}

void WalletSave::ActivateHeartTimer() {
    const bool wasEnabled = std::exchange(m_HeartTimerEnabled, !IsFullHearts());
    // A clock that was set back must not keep a child without hearts for days.
    const bool isClockSetBack = m_HeartIncreaseTime - Clock::UtcNow() > HeartInterval();
    // A running timer keeps its time, so repeated calls don't put off the next heart. With an
    // interval of 30 minutes, a heart due in 140 is set to 30.
    if (m_HeartTimerEnabled && (!wasEnabled || isClockSetBack)) SetHeartIncreaseTime();
}

void WalletSave::SetHeartIncreaseTime() {
    m_HeartIncreaseTime = Clock::UtcNow() + HeartInterval();
    SaveHeartTimer();
}

void WalletSave::SetHeartTimerFinished() {
    const int64_t overdue = std::max<int64_t>((Clock::UtcNow() - m_HeartIncreaseTime).ticks, 0);
    // One heart for the time that is up and one for each full interval since: 70 minutes overdue
    // at 30 per heart gives 1 + 2 = 3. The inner max prevents a division by zero.
    AddPlayerHearts(Clamped(1 + overdue / std::max<int64_t>(HeartInterval().ticks, 1)));
    // Makes ActivateHeartTimer see a stopped timer and set a new time; otherwise the past one
    // would stay. The hearts come first, as it checks whether they are full.
    m_HeartTimerEnabled = false;
    ActivateHeartTimer();
}

void WalletSave::SaveHeartTimer() { Saved("HeartIncreaseTime").Set(m_HeartIncreaseTime); }

int WalletSave::GetHeartTimerTotalSeconds() const {
    // Stands still during a pause, and turns negative once the heart is overdue.
    return Clamped(m_FrozenHeartTime.value_or(m_HeartIncreaseTime - Clock::UtcNow()).ticks / TimeSpan::TicksPerSecond);
}

void WalletSave::StartHeartTimeProgressPause() { m_FrozenHeartTime = m_HeartIncreaseTime - Clock::UtcNow(); }

// Moves the due time so that what was left at the start of the pause is left again: 12 minutes
// then are 12 minutes now. Without a pause, or with full hearts, the time stays.
void WalletSave::FinishHeartTimeProgressPause() {
    const std::optional<TimeSpan> left = std::exchange(m_FrozenHeartTime, {});
    if (IsFullHearts() || !left) return;
    m_HeartIncreaseTime = Clock::UtcNow() + *left;
    SaveHeartTimer();
}
