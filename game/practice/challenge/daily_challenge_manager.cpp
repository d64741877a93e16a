/*
 * Runs the daily challenge: loads the schedule, finds the current week and day, records finished
 * days and pays the weekly reward. Initialize waits for the server's text and parses it once;
 * OnRefresh then sets m_WeekId and m_Today, which most of the questions below are answered from.
 * Finished days are saved as moments in time and matched to a week only when read. The reward goes
 * through two steps: RefreshWeeklyChallengeReward prepares it in m_Reward, and
 * ShowWeeklyChallengeReward pays it, records the week as paid and celebrates.
 */
#include "game/practice/challenge/daily_challenge_manager.h"

#include <set>

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/data/numbered_cells.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/text_utils.h"
#include "game/economy/currency_reward.h"
#include "game/practice/screen/practice_mode_pop_up.h"

COMPONENT(DailyChallengeManager, Component)

namespace {
// Both are lists of numbers, and are read anew at each question: another account may have brought its own.
constexpr std::string_view MomentsKey = "CompletedChallengeDaysTimestamp";  // local ticks, of the weeks not yet paid
constexpr std::string_view PaidWeeksKey = "CompletedWeeklyChallengeId";
constexpr std::string_view Divider = "-";

constexpr std::string_view OlderWeekKey = "WeeklyChallengeId", OlderPastKey = "PastChallengeIDs";
constexpr std::string_view OlderDayKey = "DailyChallengeStatus_";
constexpr int OlderDays = 7, OlderStatusCompleted = 1;

// Loading goes on only when Initialize has set its flag, which it also does when the server had no
// text.
const LoadingStepRow loadChallenges({.state = ELoadingState::DailyChallenges,
                                     .start = [] { DailyChallengeManager::Instance()->Init(); },
                                     .isBusy = [] { return !DailyChallengeManager::Instance()->IsInitialized(); }});

SaveManager& Save() { return *SaveManager::Instance(); }

// Pieces that aren't numbers are skipped, so an empty record gives an empty list. The divider is
// also the minus sign, so a negative number would come back without its sign.
std::vector<int64_t> ReadList(std::string_view key) {
    std::vector<int64_t> numbers;
    const std::string text = Save().FetchData(key);
    for (const auto& piece : Unicode::Split(text, Divider)) {
        if (const auto number = Numbers::ParseInt64(piece)) numbers.push_back(*number);
    }
    return numbers;
}

void WriteList(std::string_view key, const std::vector<int64_t>& numbers) {
    std::string text;
    // The divider goes before each number but the first: 5 and 9 become "5-9".
    for (const int64_t number : numbers) text += Join(text.empty() ? "" : Divider, number);
    Save().SaveData(key, text);
}

// The list is read again right before it is written, so the number is added to what the current
// save holds.
void Append(std::string_view key, int64_t number) {
    std::vector<int64_t> numbers = ReadList(key);
    numbers.push_back(number);
    WriteList(key, numbers);
}

bool IsPaid(int weekId) { return std::ranges::count(ReadList(PaidWeeksKey), weekId) > 0; }

// A day counts once, however often its run was finished.
std::set<int> CompletedDays(const ChallengeWeek& week) {
    std::set<int> days;
    // Moments of other weeks all turn into -1, which is removed below. Because of that, asking for
    // day -1 always gives false.
    for (const int64_t moment : ReadList(MomentsKey)) days.insert(week.DayOf({moment}));
    days.erase(-1);
    return days;
}

void Celebrate(Price reward, int total) {
    // The share equals the total only when no day was missed; otherwise the text names both
    // amounts.
    const bool isWhole = reward.value == total;
    const auto style = isWhole ? CurrencyReward::EVisualStyle::YouWonBig : CurrencyReward::EVisualStyle::YouWonSmall;
    const std::string share = Content::Text("practice/DailyChallengeManager/Weekly Reward");
    const std::string text =
        isWhole ? Join("+", reward.value) : TextUtils::SetParameters(share, {Join(reward.value), Join(total)});
    CurrencyReward::Instance()->ShowReward(reward, text, style);
    SoundManager::Instance()->PlaySoundLevelCompletePopUp(isWhole ? 3 : 1);
}

const ReconnectionRow reconnection({.turn = EReconnection::DailyChallenge,
                                    .refresh = [] { DailyChallengeManager::Instance()->Init(); },
                                    .isBusy = [] { return !DailyChallengeManager::Instance()->IsInitialized(); }});
}  // namespace

// ---- The schedule

void DailyChallengeManager::Init() {
    // The flag falls before the routine starts, so whoever waits for IsInitialized doesn't pass on
    // the strength of an earlier run.
    m_IsInitialized = false;
    Initialize();
}

Routine DailyChallengeManager::Initialize() {
    const ServerDailyChallengeManager& reader = *ServerDailyChallengeManager::Instance();
    while (reader.IsBusy() || reader.IsOccupied()) co_await ServiceStep();
    // Nothing below waits, so the weeks are in place before other code can act on the flag.
    m_IsInitialized = true;
    // A schedule that was read once is kept on later calls, as after a reconnection. An empty text
    // leaves m_IsValidServerData false, so the next Init tries again.
    if (m_IsValidServerData || reader.RawData().empty()) co_return;
    m_Weeks = ReadChallengeSchedule(reader.RawData());
    m_IsValidServerData = true;
    // The weeks have to be stored by now, because the old records are matched against them.
    CheckAndFixOldSaveData();
    OnRefresh();
}

// Older versions kept a record for each day of one week.
void DailyChallengeManager::CheckAndFixOldSaveData() const {
    const auto id = Numbers::ParseInt(Save().FetchData(OlderWeekKey));
    const ChallengeWeek* week = id ? FindWeek(*id) : nullptr;
    // If the old week isn't in the schedule, its records stay untouched and can still be converted
    // when it is listed.
    if (!week) return;
    const auto forget = [](std::string_view key) {
        // Only keys that exist are emptied, so that no new entries are made for days that had
        // none.
        if (Save().HasLocalKey(key)) Save().SaveData(key, "");
    };
    for (int day = 0; day < OlderDays; ++day) {
        const JsonDocument record(Save().FetchData(Join(OlderDayKey, day)));
        const bool isCompleted =
            record.Root()["challengeId"].AsInteger() == week->id && record.Root()["status"].AsInteger() == OlderStatusCompleted;
        // The old record knows the day but not the time, so noon stands in for it. Day 2 of a week
        // from March 4 becomes March 6 at 12:00, which DayOf turns back into 2.
        if (isCompleted && day < week->dayCount) Append(MomentsKey, (week->DayStart(day) + TimeSpan::FromHours(12)).ticks);
        forget(Join(OlderDayKey, day));
    }
    forget(OlderPastKey);
    // This key starts the conversion, so it goes last: one that was cut short begins again. A day
    // added twice still counts once.
    forget(OlderWeekKey);
}

bool DailyChallengeManager::IsValidServerData() const {
    return m_IsValidServerData && ServerManager::Instance()->IsValidConnection();
}

const ChallengeWeek* DailyChallengeManager::FindWeek(int id) const {
    const auto week = std::ranges::find(m_Weeks, id, &ChallengeWeek::id);
    // IDs below 1 never match: -1 stands for no week, and 0 is what the schedule gives for an
    // unreadable ID. Of several weeks with one ID the first is found. The pointer leads into
    // m_Weeks and ends with its contents.
    return id < 1 || week == m_Weeks.end() ? nullptr : &*week;
}

// ---- Today

void DailyChallengeManager::OnRefresh() {
    const DateTime now = Clock::LocalNow();
    // The first listed week that isn't over is taken, so the schedule has to be in order of time.
    // That week may still lie ahead; then m_WeekId is set while m_Today is -1.
    const auto running = std::ranges::find_if(m_Weeks, [&](const ChallengeWeek& week) { return now < week.End(); });
    m_WeekId = running == m_Weeks.end() ? -1 : running->id;
    const ChallengeWeek* week = FindWeek(m_WeekId);
    m_Today = week ? week->DayOf(now) : -1;
}

// Payment closes a week, even if its last day is still running.
bool DailyChallengeManager::IsCurrentValidChallenge() const { return m_Today >= 0 && !IsPaid(m_WeekId); }

bool DailyChallengeManager::IsNextValidChallenge() const {
    // Before the week begins m_Today is -1, so this asks about day 0. On the last of 7 days 6 + 1
    // isn't below 7, and nothing follows.
    return FindWeek(m_WeekId) && m_Today + 1 < CurrentWeeklyChallengeDayCount() && !IsPaid(m_WeekId);
}

bool DailyChallengeManager::IsCurrentDailyChallengeCompleted() const { return IsDayCompleted(m_Today); }

bool DailyChallengeManager::IsDayCompleted(int day) const {
    const ChallengeWeek* week = FindWeek(m_WeekId);
    return week && CompletedDays(*week).contains(day);
}

int DailyChallengeManager::CurrentWeeklyChallengeDayCount() const {
    const ChallengeWeek* week = FindWeek(m_WeekId);
    return week ? week->dayCount : -1;
}

EPriceType DailyChallengeManager::WeeklyChallengeRewardType() const {
    const ChallengeWeek* week = FindWeek(m_WeekId);
    return week ? week->rewardType : EPriceType::Coins;
}

int DailyChallengeManager::CurrentWeeklyChallengeReward() const {
    const ChallengeWeek* week = FindWeek(m_WeekId);
    if (!week) return 0;
    const auto played = std::ranges::count_if(CompletedDays(*week), [&](int day) { return day < m_Today; });
    // Only days before today can be lost. With 700 for 7 days, on day 3 with two days played, one
    // is missed and 600 can still be won. Before the start the maximum makes it zero missed days
    // and the whole reward.
    return CalculateWeeklyChallengeReward(week->reward, week->dayCount, std::max(m_Today, 0) - static_cast<int>(played));
}

std::optional<PracticePreset> DailyChallengeManager::CurrentChallenge() const {
    const ChallengeWeek* week = FindWeek(m_WeekId);
    // The runs may be fewer than the days of the week, so the day is checked against their number
    // as well.
    if (!week || m_Today < 0 || m_Today >= std::ssize(week->runs)) return {};
    return week->runs[m_Today];
}

bool DailyChallengeManager::StartChallenge() {
    const auto preset = CurrentChallenge();
    if (!preset) return false;
    // Set before the pop-up is called, so the run is marked as a daily challenge from its start.
    // Without a preset the flag is left as it was.
    isDailyChallenge = true;
    PracticeModePopUp::Instance()->ShowPopUp(*preset);
    PracticeModePopUp::Instance()->OnPlay();
    return true;
}

// The time of finishing is saved, not the day of the start, so a run that ends after midnight
// counts for the new day.
void DailyChallengeManager::SetCurrentDailyChallengeCompleted() { Append(MomentsKey, Clock::LocalNow().ticks); }

// ---- The reward

int DailyChallengeManager::CalculateWeeklyChallengeReward(int total, int days, int failedDays) {
    const auto whole = static_cast<float>(total);
    // Each missed day takes an equal part. For 100 over 7 days with 2 missed, 100 - 28.57 is
    // rounded to 71. The number of days must not be 0.
    const int amount = RoundToInt(whole - whole / static_cast<float>(days) * static_cast<float>(failedDays));
    // Rounding may not take away everything while a day was played: 1 over 7 days with 6 missed
    // would give 0 and pays 1. With all days missed it stays 0.
    return amount == 0 && failedDays < days ? 1 : amount;
}

// A week is due once it is over and another is listed, or on its last day when that is played. With a clock that was set
// back, a played week may still lie ahead: it waits.
void DailyChallengeManager::RefreshWeeklyChallengeReward() {
    // An earlier preparation is dropped first, so no reward is left over when one of the returns
    // below is taken.
    m_Reward.reset();
    if (!IsDataReady()) return;
    OnRefresh();
    if (m_WeekId < 0) return;
    for (const ChallengeWeek& week : m_Weeks) {
        // One week is prepared at a time, the first in the list that is still owed. Further ones
        // follow in later calls, once this one is paid.
        if (week.End() <= Clock::LocalNow() && PrepareWeeklyChallengeReward(week)) return;
    }
    const ChallengeWeek* week = FindWeek(m_WeekId);
    if (week && m_Today + 1 == week->dayCount && IsCurrentDailyChallengeCompleted()) PrepareWeeklyChallengeReward(*week);
}

bool DailyChallengeManager::PrepareWeeklyChallengeReward(const ChallengeWeek& week) {
    const int done = static_cast<int>(CompletedDays(week).size());
    // Payment is recorded by ID, so of weeks that share one only the first can be paid. The
    // comparison of pointers turns away the others, and also a week whose ID FindWeek doesn't
    // accept.
    if (done == 0 || week.reward <= 0 || FindWeek(week.id) != &week || IsPaid(week.id)) return false;
    m_Reward = {.challengeId = week.id,
                .share = {week.rewardType, CalculateWeeklyChallengeReward(week.reward, week.dayCount, week.dayCount - done)},
                .total = week.reward};
    return true;
}

void DailyChallengeManager::ShowWeeklyChallengeReward() {
    // The reward is taken out before it is paid, so a second call finds none.
    const auto reward = std::exchange(m_Reward, std::nullopt);
    // The save is asked again, because another account may have brought its own list of paid weeks
    // since the preparation.
    if (!reward || IsPaid(reward->challengeId)) return;
    Wallet::Add(reward->share);
    // Recorded before the moments are sorted out below, because IsPaid must already be true for
    // this week there.
    Append(PaidWeeksKey, reward->challengeId);

    std::vector<int64_t> moments = ReadList(MomentsKey);
    std::erase_if(moments, [&](int64_t moment) {
        const auto week = std::ranges::find_if(m_Weeks, [&](const ChallengeWeek& one) { return one.DayOf({moment}) >= 0; });
        // Moments of paid weeks have done their work, and those outside the schedule belong to no
        // week that could be paid. Days of other unpaid weeks stay.
        return week == m_Weeks.end() || IsPaid(week->id);
    });
    WriteList(MomentsKey, moments);
    // Flushed only now, when the currency, the paid week and the shortened list have all been set,
    // and before anything is shown.
    Save().FlushData();

    AnalyticsManager::Instance()->SendWeeklyChallengeRewardEvent(reward->challengeId, reward->share.type, reward->share.value,
                                                                 reward->total);
    Celebrate(reward->share, reward->total);
}
