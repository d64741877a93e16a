#include "game/core/save/waiting_saves.h"

#include <filesystem>

#include "engine/data/crypto.h"
#include "engine/data/files.h"
#include "engine/data/stored_table.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"

namespace {
using WaitingSaves::Save;

constexpr std::string_view OwnerKey = "PreviousServerUserId", UnsentMark = "Unsent:";
constexpr std::string_view DevicesOwn = "";  // in place of an account's id
// The same whoever plays.
constexpr std::string_view SharedPrefixes[] = {"MultiAccount", "DisablePublishedSongs"};
// What tells nothing of a player: the role, and what a hub explains to newcomers.
constexpr std::string_view OpenPrefixes[] = {"Device_ID", "BuildVersion",  "StudyGroup",
                                             "Tutorial",  "ScreenVisited", "FirstTimeHint"};

bool StartsWithOne(std::string_view key, std::span<const std::string_view> prefixes) {
    return std::ranges::any_of(prefixes, [key](std::string_view prefix) { return key.starts_with(prefix); });
}

PerRun<int> turn;

constexpr std::string_view Folder = "waiting/";
constexpr auto LongestAbsence = std::chrono::days(400);  // as long as a session lives

// An id comes from a backend, so it names no file itself.
std::string FileOf(std::string_view userId) { return Join(Folder, Crypto::Sha256(userId).substr(0, 20)); }

// Among the preferences, where it waits while the disk is full.
std::string PlaceOf(std::string_view userId) { return Join(SaveStore::ParkedMark, userId, "/"); }

Save PresentSave() {
    Save save;
    for (const auto& [key, value] : Preferences::All()) {
        const auto* text = std::get_if<std::string>(&value);
        if (!text || SaveStore::IsBookkeeping(key) || StartsWithOne(key, SharedPrefixes)) continue;
        save.values[key] = *text;
        if (SaveStore::IsUnsent(key)) save.unsent.insert(key);
    }
    return save;
}

void DeletePlace(std::string_view userId) {
    const auto place = Preferences::WithPrefix(PlaceOf(userId));
    for (const auto& [key, unused] : Preferences::Table(place.begin(), place.end())) Preferences::Delete(key);
}

void KeepAs(std::string_view userId, const Save& save) {
    DeletePlace(userId);  // or older values there would hide the file's
    StoredTable file(FileOf(userId), StoredTable::ESpare::None);
    file.DeleteAll();
    for (const auto& [key, text] : save.values) file.Set(key, text);
    for (const std::string& key : save.unsent) file.Set(Join(UnsentMark, key), 1);
    if (file.Flush()) return;
    for (const auto& [key, text] : save.values) Preferences::SetString(PlaceOf(userId) + key, text);
}

bool HasUnsent(std::string_view path) {
    StoredTable file(std::string(path), StoredTable::ESpare::None);
    return std::ranges::any_of(file.Entries(), [](const auto& entry) { return entry.first.starts_with(UnsentMark); });
}

// Who left the school long ago leaves no songs on its tablets. The backend has all of such a save.
void ForgetAbandoned() {
    namespace fs = std::filesystem;
    for (const std::string& name : Files::List(Folder)) {
        const std::string path = Join(Folder, name);
        const auto place = Files::Locate(path);
        std::error_code error;
        const auto written = place ? fs::last_write_time(*place, error) : fs::file_time_type::max();
        const bool isAbandoned = !error && fs::file_time_type::clock::now() - LongestAbsence > written;
        if (isAbandoned && path != FileOf(DevicesOwn) && !HasUnsent(path)) Files::Delete(path);
    }
}

void KeepForItsAccount(Save save) {
    const std::string account = Saved("PreviousServerUserId").Text();
    if (account.empty()) return;
    std::erase_if(save.values, [](const auto& entry) {
        const SaveKey* row = SaveKey::Of(entry.first);
        return row && row->Is(SaveKey::Strict) && !row->Is(SaveKey::OfPlayer);
    });
    KeepAs(account, save);
}
}  // namespace

bool WaitingSaves::Has(std::string_view userId) {
    return Files::Exists(FileOf(userId)) || !Preferences::WithPrefix(PlaceOf(userId)).empty();
}

WaitingSaves::Save WaitingSaves::Find(std::string_view userId) {
    Save save;
    StoredTable file(FileOf(userId), StoredTable::ESpare::None);
    for (const auto& [key, value] : file.Entries()) {
        if (const auto* text = std::get_if<std::string>(&value)) save.values[key] = *text;
        if (key.starts_with(UnsentMark)) save.unsent.insert(key.substr(UnsentMark.size()));
    }
    const std::string place = PlaceOf(userId);
    for (const auto& [key, unused] : Preferences::WithPrefix(place)) {
        const std::string name = key.substr(place.size());
        save.values[name] = Preferences::GetString(key);
        save.unsent.insert(name);
    }
    return save;
}

void WaitingSaves::Delete(std::string_view userId) {
    if (Files::Exists(FileOf(userId))) Files::Delete(FileOf(userId));
    DeletePlace(userId);
    SaveStore::Flush();  // costs nothing where none of it lay among the preferences
}

int WaitingSaves::Turn() { return *turn; }

void WaitingSaves::Keep() {
    ++*turn;
    KeepForItsAccount(PresentSave());
    ForgetAbandoned();
}

// The pupil's name tells whose the present save is: a copy may be left from an earlier class, where the disk was full or the game
// was killed as it ended.
void WaitingSaves::KeepDevicesOwn() {
    const Saved lastPupil("MultiAccountUserName");
    if (lastPupil.Exists() && Has(DevicesOwn)) return;
    KeepAs(DevicesOwn, PresentSave());
    lastPupil.Set("");  // with the first pupil's save, in one step
}

// A guest's save goes on. An account's opens only with its password, since a pupil may have ended the sharing.
void WaitingSaves::BringBackDevicesOwn() {
    const Saved lastPupil("MultiAccountUserName");
    if (!lastPupil.Exists()) return;
    const Save last = PresentSave();
    KeepForItsAccount(last);
    Save own = Has(DevicesOwn) ? Find(DevicesOwn) : last;  // or nobody else has played
    const auto account = own.values.find(OwnerKey);
    if (account != own.values.end() && !account->second.empty()) {
        std::erase_if(own.values, [](const auto& entry) { return !StartsWithOne(entry.first, OpenPrefixes); });
    }
    for (const auto& [key, unused] : Preferences::Table(Preferences::All())) {
        if (!key.starts_with(SaveStore::ParkedMark) && !StartsWithOne(key, SharedPrefixes)) Preferences::Delete(key);
    }
    for (const auto& [key, value] : own.values) Preferences::SetString(key, value);
    Preferences::Delete(lastPupil.Key());
    if (SaveStore::Flush()) Delete(DevicesOwn);
}
