#include "game/backend/united_save.h"

#include <set>

#include "engine/data/preferences.h"
#include "engine/data/unicode.h"
#include "game/core/save/purse.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/groups/data/task_lists.h"
#include "game/library/songs/stored_songs.h"
#include "game/progression/merge_rules.h"

namespace {
constexpr std::string_view SongsKey = "UserSongDataNew", ReplacedSongsKey = "UserSongsReplaced";
constexpr std::string_view BestTimePrefix = "LevelTime.", RunPrefix = "PracticeRunData_";
constexpr std::string_view LogInDateKey = "PlayerLogInDate", LogInCountKey = "PlayerLogInDateCount";
constexpr std::string_view TutorialStepKey = "Tutorial_FTUE_State", HeartsKey = "PlayerHearts";
// Who plays. An account that lacks one of them, as a pupil's lacks the age, must not get it from a parent's tablet.
constexpr std::string_view PersonKeys[] = {"PlayerName", "PlayerSocialName", "PlayerAge"};
constexpr std::string_view ChallengeLists[] = {"CompletedChallengeDaysTimestamp", "CompletedWeeklyChallengeId"};

bool CanRead(std::string_view key, std::string_view value) {
    const SaveKey* row = SaveKey::Of(key);
    return !row || row->CanRead(value);
}

// How far a value has come; none for a key that is no progress.
std::optional<double> Progress(std::string_view key, std::string_view value) {
    if (key.starts_with(BestTimePrefix)) {
        const float seconds = Saved::Parse<float>(value).value_or(0);
        return seconds > 0 ? 1 / seconds : 0;
    }
    const SaveKey* row = SaveKey::Of(key);
    if (row && row->Is(SaveKey::Once)) return !Saved::Parse<bool>(value).value_or(true);
    if (!row || !row->Is(SaveKey::Grows)) return {};
    if (key == TutorialStepKey) {
        using EStep = EFirstTimeUserExperience;
        return static_cast<int>(SaveManager::ResumedStep(Saved::Parse<EStep>(value).value_or(EStep::SelectHubIsland)));
    }
    if (row->kind == SaveKey::Integer) return Saved::Parse<int>(value).value_or(0);
    if (row->kind == SaveKey::Float) return Saved::Parse<float>(value).value_or(0);
    if (row->kind != SaveKey::Name) return Saved::Parse<bool>(value).value_or(false);
    using enum LevelState;
    constexpr LevelState Order[] = {locked, waitingToUnlock, unlocked, completed, perfect};
    const auto* place = std::ranges::find(Order, Saved::Parse<LevelState>(value).value_or(locked));
    return place == std::end(Order) ? 0 : place - Order;
}

std::string TextIn(const SaveValues& values, std::string_view key) {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
}

// ---- Practice runs

std::string RunId(std::string_view json) {
    const JsonDocument run(json);
    const std::string_view id = run.Root()["practiceRunId"].Text();
    return std::string(id.empty() ? json : id);
}

std::map<int, std::string> RunsIn(const SaveValues& values) {
    std::map<int, std::string> runs;
    for (const auto& [key, value] : values) {
        const auto number = key.starts_with(RunPrefix) ? Saved::Parse<int>(key.substr(RunPrefix.size())) : std::nullopt;
        if (number) runs[*number] = value;
    }
    return runs;
}

// Each device numbers its practice runs on from the last that it knows, so two runs may bear one number.
void AddRuns(SaveValues& values, SaveValues others) {
    std::erase_if(others, [&](const auto& run) { return TextIn(values, run.first) == run.second; });
    if (others.empty()) return;
    std::set<std::string> ids;
    for (const auto& [number, run] : RunsIn(values)) ids.insert(RunId(run));
    int free = 0;
    for (const auto& [number, run] : RunsIn(others)) {
        if (!ids.insert(RunId(run)).second) continue;
        while (values.contains(Join(RunPrefix, free))) ++free;
        values[Join(RunPrefix, free)] = run;
    }
}

SaveValues RunsOfSave() {
    SaveValues runs;
    for (const auto& [key, unused] : Preferences::WithPrefix(RunPrefix)) runs[std::string(key)] = Preferences::GetString(key);
    return runs;
}

// ---- Lists

// "<id><id>", the latest first.
std::string UniteReplacedSongs(const std::string& inRecord, const std::string& own) {
    std::string unsent;
    for (const std::string& entry : Unicode::Split(own, ">")) {
        if (!entry.empty() && inRecord.find(entry + ">") == inRecord.npos) unsent += entry + ">";
    }
    return unsent + inRecord;
}

// Lists like "3-4-7": a day that was played, or a week that was paid, on either device stays so.
std::string UniteNumbers(std::string list, const std::string& other) {
    const std::vector<std::string> known = Unicode::Split(list, "-");
    for (const std::string& number : Unicode::Split(other, "-")) {
        if (!number.empty() && std::ranges::count(known, number) == 0) list += Join(list.empty() ? "" : "-", number);
    }
    return list;
}

// ---- Values beside which each device counts what it has done to them

DeviceCounts CountsIn(const SaveValues& values, std::string_view key) {
    return DeviceCounts(TextIn(values, Join(key, DeviceCounts::Ending)));
}

void UnitePurses(const SaveValues& other) {
    const bool isGuests = SaveManager::Instance()->GetPreviousServerUserId().empty();
    for (const SaveKey& row : SaveKeys::All) {
        if (!row.Is(SaveKey::Counted)) continue;
        Purse purse = Purse::Of(row.name);
        if (isGuests) purse.PayFromStarterPack();
        purse.Unite({Saved::Parse<int>(TextIn(other, row.name)), CountsIn(other, row.name)});
        purse.Keep(row.name);
    }
}

// Before the tasks: a song that has made room on the other device is an own song there, and one that the child came back to there
// isn't replaced any more.
void UniteSongLists(const SaveValues& other) {
    const SaveManager& save = *SaveManager::Instance();
    const std::string own = save.GetUserSongDataNew(), songs = TextIn(other, SongsKey);
    const bool isOwnNewer = SaveStore::IsUnsent(SongsKey);
    if (!songs.empty() && songs != own)
        Preferences::SetString(SongsKey, isOwnNewer ? UniteSongs(own, songs) : UniteSongs(songs, own));
    const std::string replaced = UniteReplacedSongs(TextIn(other, ReplacedSongsKey), save.FetchData(ReplacedSongsKey));
    if (!replaced.empty()) Preferences::SetString(ReplacedSongsKey, replaced);
}

void UniteTasks(const SaveValues& other) {
    for (const std::string_view key : TaskLists::Keys) {
        const auto list = other.find(key);
        if (list != other.end()) TaskLists::UniteWith(key, list->second, CountsIn(other, key));
    }
}

bool IsCounted(std::string_view key) {
    const SaveKey* row = SaveKey::Of(key);
    return (row && row->Is(SaveKey::Counted)) || std::ranges::count(TaskLists::Keys, key) > 0 ||
           key.ends_with(DeviceCounts::Ending);
}

// ---- All others

// The copies may each be ahead in one thing and stale in another, so neither holds as a whole.
std::string United(std::string_view key, const std::string& own, const std::string& other, bool isOwnNewer) {
    if (!CanRead(key, other)) return own;
    if (key.starts_with(RunPrefix)) return other;  // AddRuns has found the own one a place
    if (const auto united = UniteProgress(key, own, other)) return *united;
    if (std::ranges::count(ChallengeLists, key) > 0) return UniteNumbers(own, other);
    if (const auto progress = Progress(key, own)) return *Progress(key, other) > *progress ? other : own;
    // Hearts grow back on each device by themselves, and that must not undo a refill which the child has bought on another one.
    if (key == HeartsKey && isOwnNewer) return Saved::Parse<int>(other) > Saved::Parse<int>(own) ? other : own;
    return isOwnNewer ? own : other;
}

// The day of the last present and its place in the week belong together. The later one holds, or a day would pay twice.
bool IsOwnCalendarNewer(const SaveValues& other) {
    const bool isGuests = SaveManager::Instance()->GetPreviousServerUserId().empty();
    if (isGuests || !SaveStore::Find(LogInCountKey)) return false;
    const auto found = other.find(LogInDateKey);
    return found == other.end() || Saved("PlayerLogInDate").Find<DateTime>() >= Saved::Parse<DateTime>(found->second);
}
}  // namespace

void UniteSaveWith(SaveValues other) {
    const bool isGuests = SaveManager::Instance()->GetPreviousServerUserId().empty();
    const bool isOwnCalendarNewer = IsOwnCalendarNewer(other);
    // Before the own runs and songs join the record: a new account has an empty one.
    const Saved hasPlayedOn("PlayedOnAfterSignOut");
    // At the welcome a newcomer has told name and age just before the sign-in. An account that has no name yet takes them.
    const bool isNewcomers =
        SceneLauncher::IsWelcome() && TextIn(other, "PlayerName").empty() && TextIn(other, "PlayerSocialName").empty();
    const bool isPersonAnothers = (isGuests || hasPlayedOn.Flag()) && !other.empty() && !isNewcomers;
    for (const std::string_view key : PersonKeys) {
        if (isPersonAnothers && !SaveStore::IsUnsent(key)) Preferences::Delete(key);
    }
    Preferences::Delete(hasPlayedOn.Key());
    UnitePurses(other);
    UniteSongLists(other);
    UniteTasks(other);
    AddRuns(other, RunsOfSave());
    for (const auto& [key, value] : other) {
        const std::string* own = SaveStore::Find(key);
        if (key == SongsKey || key == ReplacedSongsKey || IsCounted(key) || !CanRead(key, value)) continue;
        if (own && (*own == value || (isGuests && value.empty()))) continue;
        const bool isOwnNewer = key.starts_with(LogInDateKey) ? isOwnCalendarNewer : SaveStore::IsUnsent(key);
        Preferences::SetString(key, own ? United(key, *own, value, isOwnNewer) : value);
    }
}
