#include "game/core/save/save_store.h"

#include "engine/data/preferences.h"
#include "engine/device/application.h"
#include "game/backend/server_manager.h"
#include "game/core/save/saved.h"

namespace {
constexpr float DiskWaitSeconds = 1, FullDiskWaitSeconds = 5, StuckSeconds = 30;
// A mark is a whole-number entry, and those never go to the backend.
constexpr std::string_view UnsentMark = "Unsent:";
constexpr std::string_view ParkedMark = "Parked:";  // then the account's id, "/" and the key
constexpr std::string_view OwnPlayer = "";          // in place of an id
constexpr std::string_view ClassroomPrefix = "MultiAccount";
// What tells nothing of a player: the role, and what a hub explains to newcomers.
constexpr std::string_view OpenPrefixes[] = {"Device_ID", "BuildVersion",  "StudyGroup",   "DisablePublishedSongs",
                                             "Tutorial",  "ScreenVisited", "FirstTimeHint"};

struct Disk {
    std::optional<int64_t> flushTime;  // in real time; none while the file is up to date
    int64_t retryTime = 0;
    std::optional<int64_t> refusalTime;  // of the first one since the last success
};
PerRun<Disk> disk;
PerRun<Event<>> onStuck;

void FlushWithin(float seconds) {
    const int64_t time = Time::RealUnits() + Time::ToUnits(seconds);
    disk->flushTime = std::min(time, disk->flushTime.value_or(time));
}

bool StartsWithAny(std::string_view key, const auto& prefixes) {
    return std::ranges::any_of(prefixes, [key](std::string_view prefix) { return key.starts_with(prefix); });
}

std::map<std::string, std::string> PresentSave() {
    std::map<std::string, std::string> save;
    for (const auto& [key, value] : Preferences::All()) {
        const auto* text = std::get_if<std::string>(&value);
        if (text && !SaveStore::IsParked(key) && !key.starts_with(ClassroomPrefix)) save[key] = *text;
    }
    return save;
}

// Deletes them, and gives their texts by the rest of their keys.
std::map<std::string, std::string> TakeWithPrefix(std::string_view prefix) {
    std::map<std::string, std::string> taken;
    for (const auto& [key, unused] : Preferences::WithPrefix(prefix))
        taken[key.substr(prefix.size())] = Preferences::GetString(key);
    for (const auto& [rest, unused] : taken) Preferences::Delete(Join(prefix, rest));
    return taken;
}
}  // namespace

const std::string* SaveStore::Find(std::string_view key) {
    const auto found = Preferences::All().find(key);
    return found == Preferences::All().end() ? nullptr : std::get_if<std::string>(&found->second);
}

void SaveStore::Write(std::string_view key, std::string_view value, EMirror mirror, bool canDiskWait) {
    Preferences::SetString(key, value);
    FlushWithin(canDiskWait ? DiskWaitSeconds : 0);
    if (mirror == EMirror::Never) return;

    // A save without an account needs no marks: the first record that it meets takes all of it, or replaces it.
    if (Saved("PreviousServerUserId").Exists()) MarkUnsent(key);
    const auto server = ServerManager::Instance();
    if (server && mirror == EMirror::Now && !Application::IsPaused()) server->SaveToDatabase(key, value);
}

bool SaveStore::Flush() {
    if (Preferences::Flush()) {
        *disk = {};
        return true;
    }
    FlushWithin(0);
    disk->retryTime = Time::RealUnits() + Time::ToUnits(FullDiskWaitSeconds);
    if (!disk->refusalTime) disk->refusalTime = Time::RealUnits();
    if (IsStuck()) onStuck->Raise();
    return false;
}

void SaveStore::FlushIfDue() {
    if (disk->flushTime && Time::RealUnits() >= std::max(*disk->flushTime, disk->retryTime)) Flush();
}

bool SaveStore::IsStuck() { return disk->refusalTime && Time::RealUnits() - *disk->refusalTime >= Time::ToUnits(StuckSeconds); }

Event<>& SaveStore::OnStuck() { return *onStuck; }

bool SaveStore::IsUnsent(std::string_view key) { return Preferences::Has(Join(UnsentMark, key)); }
void SaveStore::MarkUnsent(std::string_view key) { Preferences::SetInt(Join(UnsentMark, key), 1); }

// Asks for no flush: a mark that outlives a kill only sends its value once more.
void SaveStore::Confirm(std::string_view key, std::string_view sentValue) {
    const std::string* value = Find(key);
    if (!value || *value == sentValue) Preferences::Delete(Join(UnsentMark, key));
}

void SaveStore::SendUnsent() {
    for (const auto& [mark, unused] : Preferences::WithPrefix(UnsentMark)) {
        const auto key = std::string_view(mark).substr(UnsentMark.size());
        if (const std::string* value = Find(key)) ServerManager::Instance()->SaveToDatabase(key, *value);
    }
}

void SaveStore::ParkUnsent(std::string_view userId) {
    if (userId.empty()) return;  // a guest's marks wait for the account that takes the save over
    for (const auto& [key, unused] : TakeWithPrefix(UnsentMark)) {
        if (const std::string* value = Find(key)) Preferences::SetString(Join(ParkedMark, userId, "/", key), *value);
    }
}

std::map<std::string, std::string> SaveStore::TakeParked(std::string_view userId) {
    return TakeWithPrefix(Join(ParkedMark, userId, "/"));
}

bool SaveStore::IsParked(std::string_view key) { return key.starts_with(ParkedMark); }

void SaveStore::ParkOwnSave() {
    const std::string mark = Join(ParkedMark, OwnPlayer, "/");
    if (!Preferences::WithPrefix(mark).empty()) return;
    for (const auto& [key, text] : PresentSave()) Preferences::SetString(mark + key, text);
}

// A guest's save goes on. An account's opens only with its password, since a pupil may have ended the sharing: all that it
// holds is in its record or parked.
void SaveStore::BringBackOwnSave() {
    const Saved lastPupil("MultiAccountUserName");
    if (!lastPupil.Exists()) return;
    std::map<std::string, std::string> own = TakeParked(OwnPlayer);
    if (own.empty()) own = PresentSave();  // nobody else has played
    ParkUnsent(Saved("PreviousServerUserId").Text());
    const auto account = own.find("PreviousServerUserId");
    if (account != own.end() && !account->second.empty()) {
        std::erase_if(own, [](const auto& entry) { return !StartsWithAny(entry.first, OpenPrefixes); });
    }
    for (const auto& [key, unused] : Preferences::Table(Preferences::All())) {
        if (!IsParked(key) && !key.starts_with(ClassroomPrefix)) Preferences::Delete(key);
    }
    for (const auto& [key, value] : own) Preferences::SetString(key, value);
    Preferences::Delete(lastPupil.Key());
    FlushWithin(0);
}

bool SaveStore::IsBookkeeping(std::string_view key) { return key.starts_with(UnsentMark) || IsParked(key) || key == RunModeKey; }
