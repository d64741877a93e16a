// The side of the UserSongManager that faces the published songs.

#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/ui/popups/loading_faders.h"

namespace {
using ELoadStep = ServerAssetsLoaderManager::ELoadStep;
constexpr auto PublishedList = ServerAssetsLoaderManager::EAssetType::PublishedSongs;

ServerPublishedSongsManager& Published() { return *ServerPublishedSongsManager::Instance(); }

// Two players may bear one name, and two accounts may have used one device. Only the account's own id decides alone.
bool IsByThePlayer(const UserSongData& song, std::string_view artistName) {
    // The account's id settles it at once. Otherwise the name must match and the song must carry
    // no id or one of the user's ownIds. A namesake with a foreign id is refused, and while there
    // is no user a song passes by its name if it carries no id.
    const std::optional<BackendUser>& user = ServerManager::Instance()->Client().User();
    if (user && song.userId == user->userId) return true;
    if (song.userName != artistName) return false;
    return song.userId.empty() || (user && std::ranges::count(user->ownIds, song.userId) > 0);
}

// The published copies follow when their list is finalised.
void FollowChangedName() {
    if (!SaveManager::Instance()->IsPlayerNameChanged()) return;
    // Started and not awaited: the isBusy of followName holds the loading step until
    // m_IsPublishing is lowered.
    UserSongManager::Instance()->UpdateUserName(false);
    SaveManager::Instance()->SetPlayerNameChanged(false);
}

const LoadingStepRow followName({.state = ELoadingState::MySongArtistName, .start = FollowChangedName, .isBusy = [] {
                                     return UserSongManager::Instance()->IsPublishing();
                                 }});

const ReconnectionRow reconnection({.turn = EReconnection::UserSongs,
                                    .refresh = [] { UserSongManager::Instance()->UpdateUserName(false); },
                                    .isBusy = [] { return UserSongManager::Instance()->IsPublishing(); }});
}  // namespace

// ---- Publishing

Routine UserSongManager::PublishUserSong(std::string songId) {
    // Raised until the routine ends, by whichever co_return; loading and reconnection wait on it.
    const RaisedFlag publishing(m_IsPublishing);
    co_await Published().WhileOccupiedOrBusy();
    // Looked up after the wait, as the song may be gone or moved by then. The id is taken by value
    // so that it outlives the caller's string.
    UserSongData* song = GetMySongDataWithId(songId);
    if (!song) co_return;
    // Turns Unasked, -1, into 0 and leaves a real count such as 4 as it is.
    song->changes = std::max<int64_t>(song->changes, 0);  // now only the child changes it
    StampAuthor(*song);
    if (song->serverPath.empty()) song->CreateServerPath();
    SaveMySongs();
    // A second lookup, because SaveMySongs raises onSongsChanged and a listener may have changed
    // the list.
    co_await Published().PublishSong(*NotNone(GetMySongDataWithId(songId)));
}

Routine UserSongManager::RemovePublishedSong(std::string songId) {
    const RaisedFlag publishing(m_IsPublishing);
    co_await Published().WhileOccupiedOrBusy();
    if (IsMySongId(songId)) co_await Published().UnpublishSong(songId);
}

// ---- The author's name

Routine UserSongManager::UpdateUserName(bool isFrontFader, bool isReloadPublishedSongs) {
    const RaisedFlag publishing(m_IsPublishing);
    if (isReloadPublishedSongs && !SceneLauncher::IsSplash()) co_await ValidateSharedSongs();
    if (isFrontFader) FrontLoadingFader::Instance()->Show();
    co_await StampArtistName();
    if (isFrontFader) FrontLoadingFader::Instance()->Hide();
}

Routine UserSongManager::StampArtistName() {
    std::vector<std::string> ids;
    bool isAnyChanged = false;
    for (UserSongData& song : m_UserSongs) {
        // Written with |= so that StampAuthor runs for each song; || would stop calling it after
        // the first change.
        isAnyChanged |= StampAuthor(song);
        // Ids and not pointers, as the list may change during the waits below.
        ids.push_back(song.uniqueId);
    }
    if (isAnyChanged) SaveMySongs();
    // Goes through the unchanged songs too, so that a published copy which still bears an older
    // name can catch up.
    for (const std::string& id : ids) co_await Published().SetMySongAuthor(id, FindPlayerArtistName());
}

bool UserSongManager::StampAuthor(UserSongData& song) const {
    const std::string nameBefore = std::exchange(song.userName, FindPlayerArtistName());
    const std::string idBefore = song.userId;
    // With no user id at hand the old one stays, so being signed out doesn't wipe the author.
    if (const auto userId = ServerManager::Instance()->GetUserId()) song.userId = *userId;
    return song.userName != nameBefore || song.userId != idBefore;
}

// ---- The published list

Routine UserSongManager::ValidateSharedSongs() {
    ServerAssetsLoaderManager& loader = *ServerAssetsLoaderManager::Instance();
    if (loader.IsPublishedSongsReady()) co_return;
    // A failed load is started again first, or the loop below could give up in its first turn.
    if (loader.GetAssetLoadStep(PublishedList) == ELoadStep::Failed) loader.StartLoading(PublishedList);
    loader.Activate();
    // Polled once per service step until the list is finalised. The loop also ends on a lost
    // connection or a failed load and doesn't tell which, so a caller can't take the list for
    // granted.
    while (!loader.FinalizeServerAssets(PublishedList)) {
        if (!ServerManager::Instance()->IsValidConnection() || loader.GetAssetLoadStep(PublishedList) == ELoadStep::Failed) break;
        co_await ServiceStep();
    }
}

Routine UserSongManager::WaitPublishedSongs() {
    // Returns before the overlay is made, so it doesn't flash up where there is nothing to wait
    // for.
    if (ServerAssetsLoaderManager::Instance()->IsPublishedSongsReady()) co_return;
    const Shown<ServerConnectorPopUp> overlay;
    co_await ValidateSharedSongs();
}

Routine UserSongManager::CheckLostPublishedSongs() {
    SaveManager& save = *SaveManager::Instance();
    if (IsMySongPublishedWithId(save.UnnamedSequencerSong())) save.SetUnnamedSequencerSong("");  // by another device
    const std::string artistName = GetPlayerArtistName();
    if (artistName.empty()) co_return;
    // Ids are gathered first, since the second loop suspends and the published list may change
    // meanwhile.
    std::vector<std::string> lost;
    for (const UserSongData& listed : Published().PublishedSongs()) {
        if (IsByThePlayer(listed, artistName) && !IsMySongId(listed.uniqueId)) lost.push_back(listed.uniqueId);
    }
    bool isAnyCopied = false;
    for (const std::string& id : lost) {
        if (save.IsUserSongReplaced(id)) {  // the server's list may be older than the player's deletion
            co_await Published().ReadSongAgain(id);
            if (!Published().ReturnBoolean()) continue;
        }
        // Both lists are asked anew after the possible wait: the song may have joined the player's
        // own meanwhile, or have left the published ones.
        const UserSongData* song = IsMySongId(id) ? nullptr : GetSharedSongDataWithId(id);
        if (!song) continue;
        CopySongDataToMyList(*song);
        isAnyCopied = true;
    }
    if (isAnyCopied) SaveMySongs();
}

// ---- Looking up

const UserSongData* UserSongManager::GetSharedSongDataWithId(std::string_view songId) const {
    return Published().GetPublishedSongData(songId);
}

const UserSongData* UserSongManager::GetMyOrSharedSongWithId(std::string_view songId) {
    const UserSongData* song = GetMySongDataWithId(songId);
    // The player's own version wins where both lists have the id.
    return song ? song : GetSharedSongDataWithId(songId);
}

int UserSongManager::GetMyOrSharedSongTempoWithId(std::string_view songId) {
    const UserSongData* song = GetMyOrSharedSongWithId(songId);
    // An unknown id gets a tempo of 120.
    return song ? song->GetSongTempo() : 120;
}

std::string UserSongManager::GetMyOrSharedSongNameWithId(std::string_view songId) {
    const UserSongData* song = GetMyOrSharedSongWithId(songId);
    return song ? song->songName : "";
}

std::vector<std::string> UserSongManager::GetSharedSongInstruments(std::string_view songId) const {
    const UserSongData* song = GetSharedSongDataWithId(songId);
    return song ? song->InstrumentNames() : std::vector<std::string>();
}

bool UserSongManager::IsSongPublishedWithName(std::string_view songName) const {
    return Published().IsExistSongWithName(songName);
}

bool UserSongManager::IsMySongPublishedWithId(std::string_view songId) const { return Published().IsExistSongWithId(songId); }

bool UserSongManager::IsMySongPublishedWithName(std::string_view songName) {
    // The name is looked up among the player's songs first, so a namesake published by somebody
    // else doesn't count.
    return IsExistsMySong(songName) && IsMySongPublishedWithId(GetMySongId(songName));
}
