#include "game/backend/player_record.h"

#include "engine/data/preferences.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/library/library.h"

namespace {
constexpr std::string_view OwnershipPrefixes[] = {"IsInstrumentPurchased", "SongPackPurchased", "IsAccessoryHatPurchased"};

// What stays when another account's record replaces the save.
constexpr std::string_view DevicePrefixes[] = {
    "Device_ID",       "AssetBundleVersion_", "DeveloperCustomSongsEnabled", "SignInType",
    "SignInUserEmail", "SignInAppleEmail",    "SignInFacebookEmail",         "SignInGoogleEmail",
};
constexpr std::string_view ClassroomPrefix = "MultiAccount";

bool IsTrue(std::string_view value) { return Saved::Parse<bool>(value).value_or(false); }

bool BelongsToDevice(std::string_view key, bool isClassroom) {
    return (isClassroom && key.starts_with(ClassroomPrefix)) ||
           std::ranges::any_of(DevicePrefixes, [key](std::string_view prefix) { return key.starts_with(prefix); });
}

// A record has no say over the device: not over consent, nor over whose save this is.
bool MayComeFromRecord(std::string_view key, bool isClassroom) {
    const SaveKey* row = SaveKey::Of(key);
    if (row && row->Is(SaveKey::Strict)) return isClassroom && row->Is(SaveKey::InClassroom);
    return !BelongsToDevice(key, isClassroom) && !SaveStore::IsBookkeeping(key);
}

// How far a value of a key that grows has come.
double Progress(const SaveKey& row, std::string_view value) {
    if (row.kind == SaveKey::Integer) return Saved::Parse<int>(value).value_or(0);
    if (row.kind == SaveKey::Float) return Saved::Parse<float>(value).value_or(0);
    if (row.kind != SaveKey::Name) return IsTrue(value);
    using enum LevelState;
    constexpr LevelState Order[] = {locked, waitingToUnlock, unlocked, completed, perfect};
    const auto* place = std::ranges::find(Order, Saved::Parse<LevelState>(value).value_or(locked));
    return place == std::end(Order) ? 0 : place - Order;
}

bool IsRecordBetter(std::string_view key, std::string_view inRecord, std::string_view inSave) {
    const SaveKey* row = SaveKey::Of(key);
    if (row && !row->CanRead(inRecord)) return false;
    if (row && row->Is(SaveKey::Grows)) return Progress(*row, inRecord) > Progress(*row, inSave);
    return !SaveStore::IsUnsent(key);
}
}  // namespace

// Nothing flushes before SetLoadUserDatabase, so a kill leaves the old save or the new one.
void PlayerRecord::Reconcile(const std::string& userId) const {
    SaveManager& save = *SaveManager::Instance();
    const bool isClassroom = save.IsMultiAccountEnabled(), isOwn = save.GetPreviousServerUserId() == userId;
    const bool isAskedFor = save.IsLoadUserDatabase() || Tuner::Instance()->enableForcedDatabaseConnection;
    const bool isCloned = isClassroom || (isOwn ? isAskedFor && ShowsMoreProgress() : !IsEmpty());
    const bool hidesPublishedSongs = isClassroom && save.IsDisablePublishedSongs();

    if (isCloned && isOwn) MergeIntoSave(isClassroom);
    if (isCloned && !isOwn) ReplaceSave(isClassroom);
    if (hidesPublishedSongs) save.SetLocalSaveDisablePublishedSongs(true);
    Saved("PreviousServerUserId").Set(userId);
    MarkWhatIsMissing();
    save.SetLoadUserDatabase(false);
    if (!isCloned) return;

    if (isClassroom && !isOwn && IsEmpty() && save.IsMultiAccountPreserveStudyMode()) {  // a new account takes the device's role
        save.SetStudyGroupTeacher(save.IsMultiAccountPreserveTeacherMode());
        save.SetStudyGroupStudent(!save.IsMultiAccountPreserveTeacherMode());
    }
    save.Initialize();
    save.RefreshStudyModeStarterPack();
    save.SetServerToLocalDataCopy(true);
}

// A push token, a device id or rubbish is no reason to give up a save.
bool PlayerRecord::IsEmpty() const {
    return std::ranges::none_of(values, [](const auto& entry) {
        const SaveKey* row = SaveKey::Of(entry.first);
        return row && !row->Is(SaveKey::Strict) && row->CanRead(entry.second);
    });
}

bool PlayerRecord::ShowsMoreProgress() const {
    for (const Saved& saved : {Saved("ScreenVisitedNewWelcomeScreen"), Saved("PlayerExp")}) {
        const auto found = values.find(saved.Key());
        if (found != values.end() && IsRecordBetter(saved.Key(), found->second, saved.Text())) return true;
    }
    return std::ranges::any_of(OwnershipPrefixes, [this](std::string_view prefix) {
        const auto isOwnedThere = [prefix](const auto& entry) { return entry.first.starts_with(prefix) && IsTrue(entry.second); };
        const auto isOwnedHere = [](const auto& entry) { return IsTrue(Preferences::GetString(entry.first)); };
        return std::ranges::count_if(values, isOwnedThere) > std::ranges::count_if(Preferences::WithPrefix(prefix), isOwnedHere);
    });
}

void PlayerRecord::ReplaceSave(bool isClassroom) const {
    std::map<std::string, std::string> entries;
    for (const auto& [key, value] : Preferences::All()) {
        if (BelongsToDevice(key, isClassroom)) entries[key] = Preferences::GetString(key);
    }
    for (const auto& [key, value] : values) {
        if (MayComeFromRecord(key, isClassroom)) entries[key] = value;
    }
    Preferences::DeleteAll();
    for (const auto& [key, value] : entries) Preferences::SetString(key, value);
}

// The record may be ahead in one thing and stale in another, so neither side wins as a whole.
void PlayerRecord::MergeIntoSave(bool isClassroom) const {
    for (const auto& [key, value] : values) {
        const std::string* own = SaveStore::Find(key);
        if (!MayComeFromRecord(key, isClassroom) || (own && *own == value)) continue;
        if (key == "UserSongDataNew" && own && !own->empty() && !isClassroom) {
            UserSongManager::Instance()->AddMySongs(value);
        } else if (!own || IsRecordBetter(key, value, *own)) {
            Preferences::SetString(key, value);
        } else {
            SaveStore::MarkUnsent(key);
        }
    }
}

// An empty record gets the whole save. Progress goes up where the save is further, and never sets the record back.
void PlayerRecord::MarkWhatIsMissing() const {
    const auto staysHere = IsEmpty() ? SaveKey::Strict : SaveKey::Local;
    for (const auto& [key, entry] : Preferences::Table(Preferences::All())) {
        const auto* own = std::get_if<std::string>(&entry);
        const SaveKey* row = SaveKey::Of(key);
        if (!own || (row && row->Is(staysHere))) continue;

        const auto found = values.find(key);
        const bool grows = row && row->Is(SaveKey::Grows);
        if (found == values.end() || (row && !row->CanRead(found->second)) ||
            (grows && Progress(*row, *own) > Progress(*row, found->second))) {
            SaveStore::MarkUnsent(key);
        } else if (grows) {
            SaveStore::Confirm(key, *own);
        }
    }
}
