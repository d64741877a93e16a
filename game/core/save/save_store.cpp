#include "game/core/save/save_store.h"

#include "engine/data/preferences.h"
#include "game/core/save/saved.h"

namespace {
constexpr float DiskWaitSeconds = 1, FullDiskWaitSeconds = 5, StuckSeconds = 30;
// A mark is a whole-number entry, and those never go to the backend.
constexpr std::string_view UnsentMark = "Unsent:";
constexpr int WaitingMark = 1, HurriedMark = 2;

struct Disk {
    std::optional<int64_t> flushTime;  // in real time; none while the file is up to date, or will be after this
    std::shared_future<bool> writing;
    int64_t retryTime = 0;
    std::optional<int64_t> refusalTime;  // of the first one since the last success
};
PerRun<Disk> disk;
PerRun<Event<>> onStuck;
PerRun<bool> isUnhurried;

void FlushWithin(float seconds) {
    const int64_t time = Time::RealUnits() + Time::ToUnits(seconds);
    disk->flushTime = std::min(time, disk->flushTime.value_or(time));
}

bool OnAnswer(bool isOnDisk) {
    if (isOnDisk) {
        disk->retryTime = 0, disk->refusalTime.reset();
        return true;
    }
    FlushWithin(0);
    disk->retryTime = Time::RealUnits() + Time::ToUnits(FullDiskWaitSeconds);
    if (!disk->refusalTime) disk->refusalTime = Time::RealUnits();
    if (SaveStore::IsStuck()) onStuck->Raise();
    return false;
}
}  // namespace

const std::string* SaveStore::Find(std::string_view key) {
    const auto found = Preferences::All().find(key);
    return found == Preferences::All().end() ? nullptr : std::get_if<std::string>(&found->second);
}

void SaveStore::Write(std::string_view key, std::string_view value, EMirror mirror, bool canDiskWait) {
    Preferences::SetString(key, value);
    FlushWithin(canDiskWait ? DiskWaitSeconds : 0);
    // A guest's save needs no marks: where it meets a record, it is that one whose settings hold.
    if (mirror == EMirror::Never || !Saved("PreviousServerUserId").Exists()) return;
    const bool canWait = mirror == EMirror::Later || IsUnhurried();
    if (!canWait || !IsUnsent(key)) MarkUnsent(key, canWait);
}

bool& SaveStore::IsUnhurried() { return *isUnhurried; }

bool SaveStore::Flush() {
    disk->flushTime.reset(), disk->writing = {};
    return OnAnswer(Preferences::Flush());
}

// A tablet's disk takes longer than a frame, so a thread waits for it. What changes meanwhile is its next piece of work.
void SaveStore::FlushIfDue() {
    if (disk->writing.valid()) {
        if (disk->writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        OnAnswer(std::exchange(disk->writing, {}).get());
    }
    if (!disk->flushTime || Time::RealUnits() < std::max(*disk->flushTime, disk->retryTime)) return;
    disk->writing = Preferences::FlushAside();
    if (disk->writing.valid()) {
        disk->flushTime.reset();
    } else {
        Flush();
    }
}

bool SaveStore::IsStuck() { return disk->refusalTime && Time::RealUnits() - *disk->refusalTime >= Time::ToUnits(StuckSeconds); }

Event<>& SaveStore::OnStuck() { return *onStuck; }

bool SaveStore::IsUnsent(std::string_view key) { return Preferences::Has(Join(UnsentMark, key)); }
bool SaveStore::WasSent(std::string_view key) { return Saved("PreviousServerUserId").Exists() && !IsUnsent(key); }
void SaveStore::MarkUnsent(std::string_view key, bool canWait) {
    Preferences::SetInt(Join(UnsentMark, key), canWait ? WaitingMark : HurriedMark);
}

// Asks for no flush: a mark that outlives a kill only sends its value once more.
void SaveStore::Confirm(std::string_view key, std::string_view sentValue) {
    const std::string* value = Find(key);
    if (!value || *value == sentValue) Preferences::Delete(Join(UnsentMark, key));
}

std::vector<std::string> SaveStore::UnsentKeys(bool alsoWaiting) {
    std::vector<std::string> keys;
    for (const auto& [mark, urgency] : Preferences::WithPrefix(UnsentMark)) {
        if (alsoWaiting || urgency == Preferences::Value(HurriedMark)) keys.push_back(mark.substr(UnsentMark.size()));
    }
    return keys;
}

bool SaveStore::IsBookkeeping(std::string_view key) { return key.starts_with(UnsentMark) || key.starts_with(ParkedMark); }
