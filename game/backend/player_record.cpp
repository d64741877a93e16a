#include "game/backend/player_record.h"

#include "engine/data/preferences.h"
#include "game/core/save/device_counts.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/core/save/waiting_saves.h"
#include "game/library/songs/stored_songs.h"

namespace {
constexpr std::string_view SongsKey = "UserSongDataNew", OldSongsKey = "IsTransferOldSongs";

// What stays when another account's record replaces the save: on every device, on a classroom's, on a private one.
constexpr std::string_view DevicePrefixes[] = {"Device_ID", "AssetBundleVersion_", "DeveloperCustomSongsEnabled",
                                               "SignIn",    "MultiAccount",        "DisablePublishedSongs"};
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
    return !BelongsToDevice(key, isClassroom) && !SaveStore::IsBookkeeping(key) && key != PushTokenKey && key != WriterKey;
}

// The record has such a value only from the one time that it received a whole save.
bool IsStaleInRecord(std::string_view key, bool isClassroom) {
    const SaveKey* row = SaveKey::Of(key);
    return row && row->Is(SaveKey::Local) && !(isClassroom && row->Is(SaveKey::InClassroom));
}

// All but what belongs to the device.
void ClearSave(bool isClassroom) {
    for (const auto& [key, unused] : Preferences::Table(Preferences::All())) {
        if (!BelongsToDevice(key, isClassroom) && !key.starts_with(SaveStore::ParkedMark)) Preferences::Delete(key);
    }
}

// What was left unsent stays so, also where the record is another backend's.
bool TakeUpWaiting(std::string_view userId) {
    const WaitingSaves::Save waiting = WaitingSaves::Find(userId);
    if (waiting.values.empty()) return false;
    UniteSaveWith(waiting.values);
    for (const std::string& key : waiting.unsent) SaveStore::MarkUnsent(key);
    Saved("PreviousServerUserId").Set(userId);  // a guest's no longer
    return true;
}

// What a player would notice.
SaveValues PresentValues() {
    SaveValues values;
    for (const auto& [key, value] : Preferences::All()) {
        const auto* text = std::get_if<std::string>(&value);
        const SaveKey* row = SaveKey::Of(key);
        const bool isUnseen =
            SaveStore::IsBookkeeping(key) || key.ends_with(DeviceCounts::Ending) || (row && row->Is(SaveKey::Strict));
        if (text && !isUnseen) values[key] = *text;
    }
    return values;
}

// Once the two are merged, whatever differs is newer in the save.
void MarkWhatDiffers(const PlayerRecord& record, bool isClassroom) {
    const bool isWholeCopy = record.IsEmpty();
    for (const auto& [key, entry] : Preferences::All()) {  // which a mark more or less doesn't disturb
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

void GiveTheDevicesRole(SaveManager& save) {
    if (!save.IsMultiAccountPreserveStudyMode()) return;
    save.SetStudyGroupTeacher(save.IsMultiAccountPreserveTeacherMode());
    save.SetStudyGroupStudent(!save.IsMultiAccountPreserveTeacherMode());
}
}  // namespace

// Nothing flushes before the end, so a kill leaves the old save or the new one.
std::optional<int> PlayerRecord::Reconcile(bool isClassroom) const {
    SaveManager& save = *SaveManager::Instance();
    const std::string owner = save.GetPreviousServerUserId();
    const bool isOwn = owner == userId || std::ranges::count(otherIds, owner) > 0, isGuests = owner.empty() && !isClassroom;
    const bool isAnothers = !isOwn && !isGuests;
    const SaveValues before = PresentValues();

    if (isClassroom) WaitingSaves::KeepDevicesOwn();
    if (isAnothers) {
        WaitingSaves::Keep();
        ClearSave(isClassroom);
        Saved("PreviousServerUserId").Set(userId);
    }
    std::vector<std::string> ids = otherIds;
    if (std::ranges::count(ids, userId) == 0) ids.push_back(userId);
    bool hasProgress = !IsEmpty();
    int ageBefore = save.PlayerAge();
    for (const std::string& id : ids) hasProgress |= TakeUpWaiting(id);
    ageBefore = std::max(ageBefore, save.PlayerAge());
    const std::string songsBefore = save.GetUserSongDataNew();
    UniteSaveWith(ValuesForSave(isClassroom));
    const bool isTidy = songsBefore == TextOf(SongsKey) && songsBefore == save.GetUserSongDataNew();  // a task may have added one
    if (!isTidy) TidyStoredSongs(TextOf(SongsKey), songsBefore);

    Saved("PreviousServerUserId").Set(userId);
    MarkWhatDiffers(*this, isClassroom);
    if (SaveStore::Flush()) std::ranges::for_each(ids, WaitingSaves::Delete);
    if (isAnothers && !hasProgress) GiveTheDevicesRole(save);
    return isAnothers || PresentValues() != before ? std::optional(ageBefore) : std::nullopt;
}

SaveValues PlayerRecord::ValuesForSave(bool isClassroom) const {
    SaveValues taken;
    for (const auto& [key, value] : values) {
        const bool isStale = SaveStore::Find(key) && IsStaleInRecord(key, isClassroom);
        if (MayComeFromRecord(key, isClassroom) && !isStale) taken[key] = value;
    }
    return taken;
}

std::string PlayerRecord::TextOf(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
}

bool PlayerRecord::IsEmpty() const {
    return std::ranges::none_of(values, [](const auto& entry) {
        const SaveKey* row = SaveKey::Of(entry.first);
        return row && !row->Is(SaveKey::Strict) && row->CanRead(entry.second);
    });
}
