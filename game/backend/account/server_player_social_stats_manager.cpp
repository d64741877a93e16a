/*
 * Keeps the registry of player names, the public profiles and the sign-in records in the backend
 * database. Names are cleaned into keys before they become part of a path. The methods begin an
 * operation and return before it has ended, so results count only once the manager is no longer
 * occupied. The longer routines hold m_IsOccupied across all their steps and wait with WhileBusy
 * before they look at an outcome. What was read stays in m_TempServerValue or
 * m_ListUserProfileData. The rows at the top tie the manager to the loading steps and to
 * reconnecting.
 */
#include "game/backend/account/server_player_social_stats_manager.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_names.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/progression/profile/profile_manager.h"

COMPONENT(ServerPlayerSocialStatsManager, ServerDatabaseActionManager, usersDatabasePath, playerSocialStatsDatabasePath,
          multiUserAccountsDatabasePath)

namespace {
constexpr const char *SignInPath = "signIn", *PlayerNamesPath = "playerNames", *IdentificationPath = "playerIdentification";
constexpr const char *UserIdKey = "userId", *LevelKey = "PlayerLevel";
constexpr const char *InstrumentKey = "Profile_FavoriteInstrument", *GenreKey = "Profile_FavoriteGenre";

// Records only a signed-in pupil on a classroom device. The step's isBusy then holds the loading
// for as long as the write keeps the manager occupied.
void RecordPupil() {
    const ServerManager& server = *ServerManager::Instance();
    if (server.IsAnonymousConnection() || !server.IsMultiAccountDevice()) return;
    const std::string name = server.UserName();
    AnalyticsManager::Instance()->SendMultiAccountSignInSuccessEvent(name);
    if (!name.empty()) ServerPlayerSocialStatsManager::Instance()->SaveMultiUserAccountLogin(name);
}

const LoadingStepRow init({.state = ELoadingState::DatabasePlayerSocialStatsInit,
                           .start = [] { ServerPlayerSocialStatsManager::Instance()->Init(); }});
const LoadingStepRow recordPupil({.state = ELoadingState::PlayerSignInCredentialsBackup, .start = RecordPupil, .isBusy = [] {
                                      return ServerPlayerSocialStatsManager::Instance()->IsOccupied();
                                  }});

// A name can be empty once its invalid characters are gone, or hold nothing but blanks. The
// callers then leave the database alone, because an empty key would end the path at the parent of
// all records.
bool IsBlank(std::string_view key) { return Unicode::Trim(key).empty(); }

// Compares the stored text with the enumerators' names, so renaming one would orphan the genres
// stored under the old name. A text that matches none of the five gives Natural and leaves
// genreName as it was.
void SetGenre(UserProfileData& profile, std::string_view genre) {
    using enum EWorldType;
    profile.genreType = Natural;
    for (const EWorldType world : {Natural, Pop, Classic, Rock, Electronic}) {
        if (Enum::Name(world) != genre) continue;
        profile.genreType = world;
        profile.genreName = ProfileManager::GetWorldTypeName(world);
    }
}

void InitAndSaveName() {
    ServerPlayerSocialStatsManager::Instance()->Init();
    ServerPlayerSocialStatsManager::Instance()->SaveOwnName();
}

const ReconnectionRow reconnection({.turn = EReconnection::PlayerName, .refresh = InitAndSaveName, .needsSignIn = true});
}  // namespace

std::string ServerPlayerSocialStatsManager::SanitizeServerPath(std::string_view name) {
    // The filter works on whole code points, so dropping a character can't cut a multi-byte
    // sequence in two.
    std::u32string letters = Unicode::Decode(name);
    std::erase_if(letters, [](char32_t letter) { return ServerPublishedSongsManager::Instance()->IsInvalidCharacter(letter); });
    return Unicode::Encode(letters);
}

std::string ServerPlayerSocialStatsManager::GetPlayerNameServerPath() {
    return SanitizeServerPath(UserSongManager::Instance()->FindPlayerArtistName());
}

DatabaseReference ServerPlayerSocialStatsManager::PlayerNamesReference() const {
    return {GetMyDatabase(), Join(playerSocialStatsDatabasePath, "/", PlayerNamesPath)};
}

DatabaseReference ServerPlayerSocialStatsManager::IdentificationOf(const std::string& key) const {
    return {GetMyDatabase(), Join(playerSocialStatsDatabasePath, "/", IdentificationPath, "/", key)};
}

Routine ServerPlayerSocialStatsManager::StayOccupied() {
    const RaisedFlag occupied(m_IsOccupied);
    co_await WhileBusy();
}

Routine ServerPlayerSocialStatsManager::ReadText(DatabaseReference place, std::optional<std::string>* text) {
    OnReadDatabase(place);
    co_await WhileBusy();
    // Where ReturnBoolean is false, *text keeps what it had. The callers hand over an empty
    // optional, so it still being empty tells them that nothing was read.
    if (ReturnBoolean()) *text = m_ExtraDataSnapshot.Root().AsText();
}

// ---- Names

void ServerPlayerSocialStatsManager::SavePlayerNames(const std::vector<std::string>& playerNames) {
    // The names are the keys and the values stay empty. Names that differ only in invalid
    // characters fall together into one entry, and blank ones are left out.
    StoreChanges keys;
    for (const std::string& name : playerNames) {
        if (const std::string key = SanitizeServerPath(name); !IsBlank(key)) keys[key] = "";
    }
    PushData(PlayerNamesReference(), std::move(keys));
    StayOccupied();
}

void ServerPlayerSocialStatsManager::SaveOwnName() {
    const std::string name = UserSongManager::Instance()->FindPlayerArtistName();
    if (!PlayerNames::HoldsDefaultName(name)) SavePlayerName(name);
}

// ---- Profiles

void ServerPlayerSocialStatsManager::StorePlayerIdentification() {
    const std::optional<std::string> userId = ServerManager::Instance()->GetUserId();
    // While another job runs the request is dropped, not kept for later, so the caller has to wait
    // first.
    if (!userId || IsOccupied()) return;
    const std::string key = GetPlayerNameServerPath();
    // The default name is cleaned as well before the comparison, since the key has already lost
    // its invalid characters.
    if (IsBlank(key) || key == SanitizeServerPath(UserSongManager::Instance()->GetPlayerDefaultName())) return;
    StoreIdentification(IdentificationOf(key), *userId);
}

Routine ServerPlayerSocialStatsManager::StoreIdentification(DatabaseReference record, std::string userId) {
    const RaisedFlag occupied(m_IsOccupied);
    const SaveManager& save = *SaveManager::Instance();
    PushData(record, {{LevelKey, std::to_string(save.PlayerLevel())},
                      {InstrumentKey, save.GetFavoriteInstrument()},
                      {GenreKey, save.GetFavoriteGenre()}});
    IsExistDatabaseChildPath(record, UserIdKey);
    co_await WhileBusy();
    // The user id is written only where none is stored, so whoever stored the name first keeps it,
    // while the level, instrument and genre above are pushed each time. The outcome is tested as
    // well, because a check that failed says nothing about whether an id exists.
    if (LastOutcome() != Outcome::Done || ReturnBoolean()) co_return;
    SetDataValue(record, UserIdKey, userId);
    co_await WhileBusy();
}

void ServerPlayerSocialStatsManager::GetPlayerIdentificationId(const std::string& playerName) {
    // Cleared before the key is checked, so a blank name or a failed read can't leave the id of an
    // earlier lookup behind.
    m_TempServerValue.reset();
    if (const std::string key = SanitizeServerPath(playerName); !IsBlank(key)) ReadIdentificationId(IdentificationOf(key));
}

Routine ServerPlayerSocialStatsManager::ReadIdentificationId(DatabaseReference record) {
    const RaisedFlag occupied(m_IsOccupied);
    co_await ReadText(record.Child(UserIdKey), &m_TempServerValue);
}

// The id comes from a song that somebody else wrote, and must not lead to another path.
void ServerPlayerSocialStatsManager::LoadPlayerSocialDataFromUsersDatabase(const std::string& userId) {
    // A search without a match returns the empty profile, whose level of -1 lets the load go on. A
    // level of 0 or more means that the profile is in the list already, and no request is made.
    if (!IsValidBackendKey(userId) || GetUserProfileData(userId, {}).playerLevel >= 0) return;
    LoadProfile(UsersReference().Child(userId), {.userId = userId});
}

void ServerPlayerSocialStatsManager::LoadPlayerSocialDataFromSocialStatsDatabase(const std::string& playerName) {
    const std::string key = SanitizeServerPath(playerName);
    if (!IsBlank(key)) LoadProfile(IdentificationOf(key), {.playerName = playerName});
}

// Only the three public children are asked for, never a whole record.
Routine ServerPlayerSocialStatsManager::LoadProfile(DatabaseReference record, UserProfileData profile) {
    const RaisedFlag occupied(m_IsOccupied);
    std::optional<std::string> levelText, instrument, genre;
    co_await ReadText(record.Child(LevelKey), &levelText);
    const std::optional<int> level = Numbers::ParseInt(levelText.value_or(""));
    if (level) co_await ReadText(record.Child(InstrumentKey), &instrument);
    if (instrument) co_await ReadText(record.Child(GenreKey), &genre);
    // Each read is made only if the one before it gave a value, so this one test covers all three
    // optionals that are dereferenced below. A level text such as "abc" doesn't parse, which skips
    // the other two reads and ends here too. Thus the list never holds a half-read profile.
    if (!genre) co_return;

    profile.playerLevel = *level;
    profile.instrumentId = *instrument;
    profile.instrumentName = ShopItemUtils::GetInstrumentShopName(*instrument);
    SetGenre(profile, *genre);
    m_ListUserProfileData.push_back(std::move(profile));
}

UserProfileData ServerPlayerSocialStatsManager::GetUserProfileData(std::string_view userId, std::string_view playerName) const {
    const auto found = std::ranges::find_if(m_ListUserProfileData, [&](const UserProfileData& profile) {
        // An empty argument must match nothing. A profile loaded by name has an empty userId, so
        // without the first check an empty userId would find it whatever name was asked for.
        return (!userId.empty() && profile.userId == userId) || (!playerName.empty() && profile.playerName == playerName);
    });
    // Returned by value, so the caller's profile stays valid when a later push_back moves the
    // list's elements.
    return found == m_ListUserProfileData.end() ? UserProfileData() : *found;
}

// ---- Sign-ins

void ServerPlayerSocialStatsManager::SaveMultiUserAccountLogin(const std::string& userName) {
    if (!IsInitialized()) return;
    // The name is the key and the value is empty, so a pupil who signs in again writes the same
    // entry and adds no second one.
    SetDataValue({GetMyDatabase(), multiUserAccountsDatabasePath}, SanitizeServerPath(userName), "");
    StayOccupied();
}

// Beside the manager's queue: it may come in the middle of a job, whose result it must not replace.
void ServerPlayerSocialStatsManager::SendSignIn(ESocialLogin provider, const std::string& email, std::function<void()> onStored) {
    const ServerManager& server = *ServerManager::Instance();
    const std::optional<std::string> userId = server.GetMyValidUserId();
    if (!userId || !IsConnected()) return;
    // onStored runs only after a successful answer. Without a valid user id or a connection, or
    // after a failure, it isn't called, so a caller can't wait for it to go on.
    const auto onAnswer = [onStored = std::move(onStored)](const Answer& answer) {
        if (answer.IsDone()) onStored();
    };
    // The provider's enumerator name becomes part of the path, so renaming one would send its
    // records to another place.
    server.DatabaseDefault()->Update(Join(SignInPath, "/", Enum::Name(provider), "/", *userId), {{"email", email}},
                                     {*this, onAnswer});
}
