#include "game/backend/player_record.h"

#include <set>

#include "engine/data/preferences.h"
#include "engine/data/unicode.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/library/songs/user_song_data.h"
#include "game/progression/merge_rules.h"

namespace {
using Values = PlayerRecord::Values;

constexpr std::string_view SongsKey = "UserSongDataNew", SongDivider = "..", SongBorder = "}..{";
constexpr std::string_view ReplacedSongsKey = "UserSongsReplaced", OldSongsKey = "IsTransferOldSongs";
constexpr std::string_view TaskListKeys[] = {"SavedCollaborations", "CreatedCollaborations", "SavedTeacherTasksCompleteSong",
                                             "SavedTeacherTasksPractice", "UnsentTaskResults"};
constexpr std::string_view BestTimePrefix = "LevelTime.", RunPrefix = "PracticeRunData_";
constexpr std::string_view LogInDateKey = "PlayerLogInDate", LogInCountKey = "PlayerLogInDateCount";
constexpr std::string_view TutorialStepKey = "Tutorial_FTUE_State";
constexpr std::string_view ChallengeLists[] = {"CompletedChallengeDaysTimestamp", "CompletedWeeklyChallengeId"};

// What stays when another account's record replaces the save: on every device, on a classroom's, on a private one.
constexpr std::string_view DevicePrefixes[] = {"Device_ID", "AssetBundleVersion_", "DeveloperCustomSongsEnabled", "SignIn",
                                               "MultiAccount"};
constexpr std::string_view RoleKeys[] = {"StudyGroupTeacherEnabled", "StudyGroupStudentEnabled"};

bool BelongsToDevice(std::string_view key, bool isClassroom) {
    return (!isClassroom && std::ranges::count(RoleKeys, key) > 0) ||
           std::ranges::any_of(DevicePrefixes, [key](std::string_view prefix) { return key.starts_with(prefix); });
}

// A record has no say over the device: not over consent, nor over whose save this is.
bool MayComeFromRecord(std::string_view key, bool isClassroom) {
    const SaveKey* row = SaveKey::Of(key);
    if (row && row->Is(SaveKey::Strict)) return isClassroom && row->Is(SaveKey::InClassroom);
    if (key == OldSongsKey && SaveStore::Find("UserSongData")) return false;  // those are this device's, and still wait
    return !BelongsToDevice(key, isClassroom) && !SaveStore::IsBookkeeping(key) && key != PushTokenKey;
}

// The record has such a value only from the one time that it received a whole save.
bool IsStaleInRecord(std::string_view key, bool isClassroom) {
    const SaveKey* row = SaveKey::Of(key);
    return row && row->Is(SaveKey::Local) && !(isClassroom && row->Is(SaveKey::InClassroom));
}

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

std::string IdOf(std::string_view json, std::string_view field) {
    const JsonDocument document(json);
    const std::string_view id = document.Root()[field].Text();
    return std::string(id.empty() ? json : id);
}

std::map<int, std::string> RunsIn(const Values& values) {
    std::map<int, std::string> runs;
    for (const auto& [key, value] : values) {
        const auto number = key.starts_with(RunPrefix) ? Saved::Parse<int>(key.substr(RunPrefix.size())) : std::nullopt;
        if (number) runs[*number] = value;
    }
    return runs;
}

// Each device numbers its practice runs on from the last that it knows, so two runs may bear one number.
void AddRuns(Values& values, const Values& others) {
    std::set<std::string> ids;
    for (const auto& [number, run] : RunsIn(values)) ids.insert(IdOf(run, "practiceRunId"));
    int free = 0;
    for (const auto& [number, run] : RunsIn(others)) {
        if (!ids.insert(IdOf(run, "practiceRunId")).second) continue;
        while (values.contains(Join(RunPrefix, free))) ++free;
        values[Join(RunPrefix, free)] = run;
    }
}

Values RunsOfSave() {
    Values runs;
    for (const auto& [key, unused] : Preferences::WithPrefix(RunPrefix)) runs[std::string(key)] = Preferences::GetString(key);
    return runs;
}

// "<id><id>", the latest first.
std::string UniteReplacedSongs(const std::string& inRecord, const std::string& own) {
    std::string unsent;
    for (const std::string& entry : Unicode::Split(own, ">")) {
        if (!entry.empty() && inRecord.find(entry + ">") == inRecord.npos) unsent += entry + ">";
    }
    return unsent + inRecord;
}

// Of one task the own entry holds. A task is known by its group and its name or song, a result by its id.
std::string UniteTasks(const std::string& own, const std::string& inRecord) {
    std::set<std::string> known;
    JsonWriter united;
    united.BeginList();
    for (const JsonDocument& list : {JsonDocument(own), JsonDocument(inRecord)}) {
        for (const auto [unused, task] : list.Root()["array"]) {
            const Json name = task["name"] ? task["name"] : task["songId"];
            const std::string id = Join(task["groupId"].Text(), "/", (name ? name : task["uniqueId"]).AsText().value_or(""));
            if (known.insert(id).second) united.Raw(task.Serialized());
        }
    }
    united.EndList();
    return Join(R"({"array":)", united.Take(), "}");
}

// Lists like "3-4-7": a day that was played, or a week that was paid, on either device stays so.
std::string UniteNumbers(std::string list, const std::string& other) {
    const std::vector<std::string> known = Unicode::Split(list, "-");
    for (const std::string& number : Unicode::Split(other, "-")) {
        if (!number.empty() && std::ranges::count(known, number) == 0) list += Join(list.empty() ? "" : "-", number);
    }
    return list;
}

// The record may be ahead in one thing and stale in another, so neither side wins as a whole.
std::string Merged(std::string_view key, const std::string& inRecord, const std::string& own, bool isOwnNewer) {
    if (!CanRead(key, inRecord)) return own;
    if (key.starts_with(RunPrefix)) return inRecord;  // AddRuns has found the own one a place
    if (key == SongsKey) return isOwnNewer ? UniteSongs(own, inRecord) : UniteSongs(inRecord, own);
    if (isOwnNewer && key == ReplacedSongsKey) return UniteReplacedSongs(inRecord, own);
    if (const auto united = UniteProgress(key, own, inRecord)) return *united;
    if (isOwnNewer && std::ranges::count(TaskListKeys, key) > 0) return UniteTasks(own, inRecord);
    if (std::ranges::count(ChallengeLists, key) > 0) return UniteNumbers(own, inRecord);
    if (const auto progress = Progress(key, own)) return *Progress(key, inRecord) > *progress ? inRecord : own;
    return isOwnNewer ? own : inRecord;
}

// The day of the last present and its place in the week belong together. The later one holds, or a day would pay twice.
bool IsCalendarNewer(std::optional<DateTime> ownDate, const Values& inRecord) {
    const auto found = inRecord.find(LogInDateKey);
    return found == inRecord.end() || ownDate >= Saved::Parse<DateTime>(found->second);
}

bool IsOwnCalendarNewer(const Values& inRecord) {
    const bool hasCollected = SaveStore::Find(LogInCountKey);
    if (!hasCollected || !(SaveStore::IsUnsent(LogInDateKey) || SaveStore::IsUnsent(LogInCountKey))) return false;
    return IsCalendarNewer(Saved("PlayerLogInDate").Find<DateTime>(), inRecord);
}

// A guest's save has no marks, so its wallet, name and settings give way to the record's.
bool MergeIntoSave(Values values, bool isClassroom) {
    AddRuns(values, RunsOfSave());
    const bool isOwnCalendarNewer = IsOwnCalendarNewer(values);
    const bool isGuests = SaveManager::Instance()->GetPreviousServerUserId().empty();
    bool hasChanged = false;
    for (const auto& [key, value] : values) {
        const std::string* own = SaveStore::Find(key);
        if (!MayComeFromRecord(key, isClassroom) || !CanRead(key, value)) continue;
        if (own && (*own == value || IsStaleInRecord(key, isClassroom))) continue;
        if (own && isGuests && value.empty()) continue;  // the account has nothing there, not even a song on the desk
        const bool isOwnNewer = key.starts_with(LogInDateKey) ? isOwnCalendarNewer : SaveStore::IsUnsent(key);
        const std::string merged = own ? Merged(key, value, *own, isOwnNewer) : value;
        if (own && merged == *own) continue;
        Preferences::SetString(key, merged);
        hasChanged = true;
    }
    return hasChanged;
}

void ReplaceSave(const Values& values, bool isClassroom) {
    Preferences::Table entries;
    for (const auto& [key, value] : Preferences::All()) {
        if (BelongsToDevice(key, isClassroom) || SaveStore::IsParked(key)) entries[key] = value;
    }
    for (const auto& [key, value] : values) {
        if (MayComeFromRecord(key, isClassroom)) entries[key] = value;
    }
    Preferences::DeleteAll();
    for (const auto& [key, value] : entries) {
        if (const auto* text = std::get_if<std::string>(&value)) Preferences::SetString(key, *text);
    }
}

// Once the two are merged, whatever differs is newer in the save.
void MarkWhatDiffers(const PlayerRecord& record, bool isClassroom) {
    const bool isWholeCopy = record.IsEmpty();
    for (const auto& [key, entry] : Preferences::Table(Preferences::All())) {
        const auto* own = std::get_if<std::string>(&entry);
        if (!own || !MayComeFromRecord(key, isClassroom) || (IsStaleInRecord(key, isClassroom) && !isWholeCopy)) continue;
        const auto found = record.values.find(key);
        if (found != record.values.end() && found->second == *own) {
            SaveStore::Confirm(key, *own);
        } else {
            SaveStore::MarkUnsent(key);
        }
    }
}

// The record together with what this account left unsent on this device.
PlayerRecord WithParkedValues(PlayerRecord record) {
    const auto taken = SaveStore::TakeParked(record.userId);
    const Values parked(taken.begin(), taken.end());
    AddRuns(record.values, parked);
    const auto date = parked.find(LogInDateKey);
    const bool isCalendarNewer = date != parked.end() && IsCalendarNewer(Saved::Parse<DateTime>(date->second), record.values);
    for (const auto& [key, value] : parked) {
        if (key.starts_with(RunPrefix)) continue;
        const auto found = record.values.find(key);
        const bool isNewer = isCalendarNewer || !key.starts_with(LogInDateKey);
        record.values[key] = found == record.values.end() ? value : Merged(key, found->second, value, isNewer);
    }
    return record;
}

void GiveTheDevicesRole(SaveManager& save) {
    if (!save.IsMultiAccountPreserveStudyMode()) return;
    save.SetStudyGroupTeacher(save.IsMultiAccountPreserveTeacherMode());
    save.SetStudyGroupStudent(!save.IsMultiAccountPreserveTeacherMode());
}

std::vector<std::string_view> SplitSongs(std::string_view list) {
    std::vector<std::string_view> songs;
    // A song's name may hold the border too, so only a piece that is a whole song ends at one.
    for (size_t border = list.find(SongBorder); border != list.npos; border = list.find(SongBorder, border + 1)) {
        if (!JsonDocument(list.substr(0, border + 1)).Root()) continue;
        songs.push_back(list.substr(0, border + 1));
        list.remove_prefix(border + 1 + SongDivider.size());
        border = 0;
    }
    if (!list.empty()) songs.push_back(list);
    return songs;
}

struct NamedSong {
    std::string id, name, text;
};

// Without those that were deleted, or edited under a new id.
std::vector<NamedSong> PresentSongs(std::string_view list) {
    std::vector<NamedSong> songs;
    for (const std::string_view text : SplitSongs(list)) {
        const JsonDocument song(text);
        std::string id(song.Root()["uniqueId"].Text());
        if (SaveManager::Instance()->IsUserSongReplaced(id)) continue;
        songs.push_back({std::move(id), std::string(song.Root()["songName"].Text()), std::string(text)});
    }
    return songs;
}

std::string FreeSongName(const std::string& name, const std::map<std::string, std::string>& holders) {
    auto number = std::ranges::count_if(holders, [&](const auto& holder) { return holder.first.find(name) != name.npos; });
    for (;; ++number) {
        const std::string ending = Join("_", number);
        const int room = Tuner::Instance()->sequencerSongNameMaxLength - Unicode::Length(ending);
        std::string free = Join(Unicode::Left(name, room), ending);
        if (!holders.contains(free)) return free;
    }
}

std::string IdOfFirst(const std::vector<NamedSong>& songs, std::string_view name) {
    const auto song = std::ranges::find(songs, name, &NamedSong::name);
    return song == songs.end() ? "" : song->id;
}

// Two devices may have given one name to two songs. The record's keeps it, so that all devices end with the same names.
bool NameSongsApart(std::vector<NamedSong>& songs, const std::vector<NamedSong>& inRecord, const std::string& idOnDesk) {
    std::map<std::string, std::string> holders;  // the id of the song that keeps a name
    for (const NamedSong& known : inRecord) {
        const auto isSame = [&](const NamedSong& song) { return song.id == known.id && song.name == known.name; };
        if (std::ranges::any_of(songs, isSame)) holders.emplace(known.name, known.id);
    }
    for (const NamedSong& song : songs) holders.emplace(song.name, song.id);

    bool isAnyRenamed = false;
    for (NamedSong& song : songs) {
        if (holders.at(song.name) == song.id) continue;
        auto renamed = FromJson<UserSongData>(song.text, "own song");
        if (!renamed) continue;
        renamed->songName = FreeSongName(song.name, holders);
        renamed->CreateServerPath();
        holders.emplace(renamed->songName, song.id);
        song.text = renamed->Text();
        if (song.id == idOnDesk) Saved("MySequencerSong").Set(renamed->songName);
        isAnyRenamed = true;
    }
    return isAnyRenamed;
}

// Last, since it must know all that was deleted. True where a song bears another name now.
bool TidySongs(std::string_view inRecord, std::string_view ownBefore) {
    const std::string list = SaveManager::Instance()->GetUserSongDataNew();
    std::vector<NamedSong> songs = PresentSongs(list);
    const std::string idOnDesk = IdOfFirst(PresentSongs(ownBefore), SaveManager::Instance()->MySequencerSong());
    const bool isAnyRenamed = NameSongsApart(songs, PresentSongs(inRecord), idOnDesk);
    std::string tidy;
    for (const NamedSong& song : songs) tidy += Join(tidy.empty() ? "" : SongDivider, song.text);
    if (tidy != list) Preferences::SetString(SongsKey, tidy);
    return isAnyRenamed;
}
}  // namespace

// Nothing flushes before SetLoadUserDatabase, so a kill leaves the old save or the new one.
bool PlayerRecord::Reconcile(bool isClassroom) const {
    SaveManager& save = *SaveManager::Instance();
    const std::string owner = save.GetPreviousServerUserId();
    const bool isOwn = owner == userId, isGuests = owner.empty() && !isClassroom;
    const bool hidesPublishedSongs = save.IsDisablePublishedSongs();
    const std::string songsBefore = save.GetUserSongDataNew();

    if (!isOwn) SaveStore::ParkUnsent(owner);
    const PlayerRecord account = WithParkedValues(*this);
    const bool isReplaced = !isOwn && !isGuests;
    if (isReplaced && isClassroom) SaveStore::ParkOwnSave();
    if (isReplaced) ReplaceSave(account.values, isClassroom);
    const bool isMerged = !isReplaced && MergeIntoSave(account.values, isClassroom);
    const auto songsInRecord = values.find(SongsKey);
    const bool isRenamed = TidySongs(songsInRecord == values.end() ? "" : songsInRecord->second, songsBefore);

    Saved("PreviousServerUserId").Set(userId);
    MarkWhatDiffers(*this, isClassroom);
    if (hidesPublishedSongs) save.SetLocalSaveDisablePublishedSongs(true);
    save.SetLoadUserDatabase(false);
    if (isReplaced && account.IsEmpty()) GiveTheDevicesRole(save);
    return isReplaced || isMerged || isRenamed;
}

bool PlayerRecord::IsEmpty() const {
    return std::ranges::none_of(values, [](const auto& entry) {
        const SaveKey* row = SaveKey::Of(entry.first);
        return row && !row->Is(SaveKey::Strict) && row->CanRead(entry.second);
    });
}

std::string UniteSongs(std::string_view holding, std::string_view other) {
    std::string list(holding);
    std::set<std::string> ids;
    for (const std::string_view song : SplitSongs(holding)) ids.insert(IdOf(song, "uniqueId"));
    for (const std::string_view song : SplitSongs(other)) {
        if (ids.insert(IdOf(song, "uniqueId")).second) list += Join(list.empty() ? "" : SongDivider, song);
    }
    return list;
}
