// The ServerManager keeps the save in the player's record. PlayerRecord decides between the two, the SaveWriter sends.

#include "engine/data/crypto.h"
#include "engine/device/application.h"
#include "engine/device/secrets.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/backend/awaited_answer.h"
#include "game/backend/known_players.h"
#include "game/backend/retry_pause.h"
#include "game/backend/save_writer.h"
#include "game/backend/server_manager.h"
#include "game/backend/transport/backend.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/songs/stored_songs.h"
#include "game/library/songs/user_song_manager.h"
#include "game/progression/statistics/user_analytics_custom_songs_manager.h"

namespace {
constexpr int PushTokenBytes = 16;

bool ContainsAny(std::string_view text, const std::vector<std::string>& parts) {
    return std::ranges::any_of(parts, [text](const std::string& part) { return text.find(part) != text.npos; });
}

// Anything else is the answer to another question, and must not pass for a record without progress.
bool IsRecord(Json node) {
    for (const auto [name, value] : node) {
        if (value.IsObject() || value.IsList()) return false;
    }
    return node.IsObject();
}

bool MayUnite() {
    const bool isBusy = SceneLauncher::IsConcert() || GameController::Instance()->IsStudyTaskActive();
    return ServerManager::Instance()->IsOnlineConnection() && (!isBusy || Application::IsPaused());
}
}  // namespace

Routine ServerManager::ReadDatabase(ERecord* outcome) {
    const AwaitedAnswer read;
    DatabasePersonalData()->Read(RecordIn(DatabasePersonalData()).path, read);
    co_await read.Arrival();
    *outcome = TakeRecord(*read);
}

ServerManager::ERecord ServerManager::TakeRecord(const Answer& read) {
    const Json record = read.value.Root();
    if (!read.IsDone() || (record && !IsRecord(record))) return ERecord::NoAnswer;
    m_Record = {.userId = m_UserId};
    for (const auto [name, value] : record) {
        if (auto text = value.AsText()) m_Record.values[ValidateLocalKey(name)] = std::move(*text);
    }
    return record || !m_IsRecordFound ? ERecord::Read : ERecord::Gone;
}

void ServerManager::CloneServerPlayerDataAsLocal() {
    SaveManager& save = *SaveManager::Instance();
    const bool isAnothers = save.GetPreviousServerUserId() != m_UserId;
    // Or what lies there would go to whoever plays now.
    if (const auto composer = SequencerScreenMain::Instance()) {
        composer->PutAway();
    } else {
        StoreSongOnDesk();
    }
    const auto [address, password] = SignInByPassword();
    if (!address.empty()) m_Record.otherIds = KnownPlayers::IdsOf(address, password);
    const std::optional<int> ageBefore = m_Record.Reconcile(m_IsMultiAccountDevice);
    if (!address.empty()) KnownPlayers::Remember(address, password, m_UserId);
    BindRecord();
    SendPushToken();
    if (save.IsGameUpdateNewSignInDesign()) save.SetGameUpdateNewSignInDesign(false);  // such a save is merged like any other
    if (m_IsMultiAccountDevice) {
        m_PlayingPupil = m_MultiAccountUsername;
        save.SetMultiAccountUserName(m_PlayingPupil);
        LockOwnAccount();
    }
    save.RefreshStudyModeStarterPack();
    // What was played as a guest lies in statistics of its own, also where this very account had only signed out for a while.
    if (isAnothers || !SceneLauncher::IsSplash()) UserAnalyticsCustomSongsManager::NoteMissing();
    if (!ageBefore) return;
    isSaveAnothers = isAnothers && !SceneLauncher::IsSplash();
    TakeUpSave(*ageBefore);
}

// Another device has written to the record since it was read. Nobody is interrupted by that. It waits for the end of a concert,
// since a save of many years takes several frames; and of a compose task that is open, or what the other device has made of that
// would only become an own song. Neither holds it up while the game is put away.
Routine ServerManager::UniteWithOthers() {
    m_UserDatabaseRef = {};
    m_IsRecordFound = true;
    auto record = ERecord::NoAnswer;
    for (int tries = 0; record == ERecord::NoAnswer || !MayUnite(); ++tries) {  // a task may have been opened before the answer
        if (tries > 0) co_await RealSeconds(RetryPauseSeconds(tries - 1));
        while (!MayUnite()) co_await ServiceStep();
        co_await ReadDatabase(&record);
    }
    if (record == ERecord::Gone) co_return AwaitNewTry();
    Unite();
}

void ServerManager::Unite() {
    const std::optional<int> ageBefore = m_Record.Reconcile(m_IsMultiAccountDevice);
    BindRecord();
    if (ageBefore) TakeUpSave(*ageBefore);
}

// Where others have written, the backend refuses what a game sends as it is put away. So it unites at once, or the song that was
// just composed would wait on this device until it is opened again.
void ServerManager::SettleSave() {
    if (!IsOnlineConnection() || !HasServer() || !IsSavingToDatabase()) return;
    Client().AwaitReplies();
    if (!m_Uniting.IsRunning() || !MayUnite()) return;
    const AwaitedAnswer read;
    DatabasePersonalData()->Read(RecordIn(DatabasePersonalData()).path, read);
    Client().AwaitReplies();
    // Else it goes on when the game is back.
    if (!m_Uniting.IsRunning() || !read.IsThere() || TakeRecord(*read) != ERecord::Read) return;
    m_Uniting.Stop();
    Unite();
    SendSaveWrites();
    Client().AwaitReplies();
}

// What has come shows where it is looked at next. Only another player's save needs another screen, which the watchdog loads.
void ServerManager::TakeUpSave(int ageBefore) {
    SaveManager& save = *SaveManager::Instance();
    const bool isSplash = SceneLauncher::IsSplash();
    UserAnalyticsCustomSongsManager::NoteMissing();
    if (isSplash || isSaveAnothers) {
        save.Initialize();
    } else {
        save.LoadTimers();
    }
    // At once, or the next song that is saved would bury those that came.
    if (!isSplash) {
        ReconnectionRow::Do(&Reconnection::load);
    } else if (UserSongManager& songs = *UserSongManager::Instance(); songs.IsReady()) {
        songs.ReloadMyNewSongs();
    }
    // The consent stays on its device, so a withdrawal on another one arrives as a child's age.
    if (save.PlayerAge() < std::min(ageBefore, Tuner::Instance()->ParentAgeLimit())) PrivacyConsentPopUp::TakeBack();
    save.ForgetEmailsOfAChild();
    RefreshUserAge();  // it may be another player's now
}

// Empty where the player has signed in by a provider.
std::pair<std::string, std::string> ServerManager::SignInByPassword() const {
    if (m_IsMultiAccountDevice) return {SignInAddress(m_MultiAccountUsername), m_MultiAccountPassword};
    if (PlayerSignInManager::Instance()->IsUserEmailLoggedIn()) return {m_UserEmail, m_UserPassword};
    return {};
}

// Sharing ends the session of the device's own account. Its progress waits, and only the password opens it.
void ServerManager::LockOwnAccount() {
    Client().ForgetKeptAccount();
    PlayerSignInManager::Instance()->SetSocialSignInType(ESocialLogin::None);
}

// One for each installation.
void ServerManager::SendPushToken() {
    if (Secrets::Get(PushTokenKey).empty()) Secrets::Set(PushTokenKey, Crypto::Hex(Crypto::RandomBytes(PushTokenBytes)));
    const std::string token = Secrets::Get(PushTokenKey);
    if (GetFromDatabase(PushTokenKey) != token) SaveToDatabase(PushTokenKey, token);
}

void ServerManager::BindRecord() {
    m_UserDatabaseRef = RecordIn(DatabasePersonalData());
    m_SaveWriter->Bind(m_UserDatabaseRef, GetFromDatabase(WriterKey).value_or(""));
}

void ServerManager::DropRecord() {
    m_Uniting.Stop();
    m_UserDatabaseRef = {};
    m_SaveWriter->Bind({});
}

void ServerManager::SaveToDatabase(std::string_view key, std::string_view value) {
    if (IsDatabaseConnection()) m_SaveWriter->Write(key, std::string(value));
}

void ServerManager::RemoveFromDatabase(std::string_view key) {
    if (IsDatabaseConnection()) m_SaveWriter->Write(key, {});
}

void ServerManager::SendSaveWrites() {
    // What doesn't arrive now goes as soon as the line is back.
    for (const std::string& key : SaveStore::UnsentKeys(true)) SaveStore::MarkUnsent(key);
    if (IsDatabaseConnection()) m_SaveWriter->Send(true);
}

bool ServerManager::IsSavingToDatabase() {
    SendSaveWrites();
    return m_SaveWriter->IsWaiting() || m_Uniting.IsRunning();
}

std::optional<std::string> ServerManager::GetFromDatabase(std::string_view key) const {
    const auto found = m_Record.values.find(ValidateLocalKey(ValidateDatabaseKey(key)));
    return found == m_Record.values.end() || m_Record.userId != m_UserId ? std::nullopt : std::optional(found->second);
}

std::string ServerManager::ValidateDatabaseKey(std::string_view key) {
    std::string name(key);
    std::ranges::replace(name, '.', '_');
    return name;
}

// "LevelStars_12_3" is "LevelStars.12.3"; of the exceptions, as in "IsInstrumentPurchased.Guitar_Rock", only the first is a dot.
std::string ServerManager::ValidateLocalKey(std::string_view name) const {
    std::string key(name);
    if (ContainsAny(key, playerSaveDataKeyDotSwap)) std::ranges::replace(key, '_', '.');
    const size_t firstDot = key.find('.');
    if (firstDot != key.npos && ContainsAny(key, playerSaveDataKeyLastDotExceptions)) {
        std::replace(key.begin() + firstDot + 1, key.end(), '.', '_');
    }
    return key;
}
