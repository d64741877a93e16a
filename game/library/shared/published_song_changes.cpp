// How the ServerPublishedSongsManager writes. An answer may get lost although the write has arrived, so the list takes over
// what the backend holds afterwards; where the line doesn't even allow that, the whole list is loaded anew.

#include "engine/data/content.h"
#include "engine/data/unicode.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/progression/trophies/trophy_road_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/ui/popups/loading_faders.h"

namespace {
// What a guest has liked stays liked once that player signs in, and is taken back under the guest's id.
std::string LikeIdOn(const UserSongData& song) {
    // The guest's id is chosen only where the guest's like stands and the player's own doesn't.
    // With both marks, or neither, the own id is used, so a new like is entered under it.
    const std::string own = ServerPublishedSongsManager::GetMyPlayerIdForSongLikes();
    const std::string guest = SaveManager::Instance()->KnownAnonymousUserId();
    return song.IsLikedByPlayer(guest) && !song.IsLikedByPlayer(own) ? guest : own;
}

std::string LikeEntry(const UserSongData& song) { return Join(song.GetServerPath(), "/playerLikes/", LikeIdOn(song)); }

// The values go out as text, numbers through Join. Both times come from one reading of the clock,
// so a new song's removal period starts at the moment of its publication.
StoreChanges RecordOf(const UserSongData& song) {
    const std::string now = Join(Clock::UtcNow().ticks);
    StoreChanges record{{"uniqueId", song.uniqueId},
                        {"userId", ServerManager::Instance()->GetUserId().value_or("")},
                        {"userName", UserSongManager::Instance()->FindPlayerArtistName()},
                        {"songName", song.songName},
                        {"songGenre", Enum::Name(song.Genre())},
                        {"likes", Join(song.Likes())},
                        {"jsonMainData", song.jsonMainData},
                        {"jsonTracksData", song.jsonTracksData},
                        {"mapLevelCount", Join(song.MapLevelCount())},
                        {"autoRemoveTimer", now},
                        {"publishedTimestamp", now},
                        {"serverPath", song.GetServerPath()}};
    if (!song.songDifficulty.empty()) record["songDifficulty"] = song.songDifficulty;
    return record;
}

// A count above 0 is kept. Otherwise the song is analysed, and the result also goes to the
// player's own copy; if the analysis has no result, the song keeps the count it had.
void CountLevels(UserSongData& song) {
    if (song.MapLevelCount() > 0) return;
    const std::optional<int> count = MySongAnalyzeManager::Instance()->CountMapLevels(song);
    if (!count) return;
    song.SetMapLevelCount(*count);
    UserSongManager::Instance()->UpdateMySongLevelCount(song.uniqueId, *count);
}

void ReportLike(const std::string& songName, bool isLike) {
    if (isLike) return AnalyticsManager::Instance()->SendSharedSongLikeEvent(songName);
    AnalyticsManager::Instance()->SendSharedSongUnlikeEvent(songName);
}

// The player's mark and the number of likes are stored separately, so one write can succeed
// without the other. With isCounted false the mark changes but the number goes back: 7 likes stay
// 7.
void MarkLike(UserSongData& song, bool isLike, bool isCounted) {
    // Picked before the marks change, since LikeIdOn decides by them.
    const std::string player = LikeIdOn(song);
    const int likesBefore = song.Likes();
    if (isLike) {
        song.SetSongLiked(player);
    } else {
        song.SetSongUnliked(player);
    }
    if (!isCounted) song.SetLikes(likesBefore);
}

// The timer holds the ticks of its start. With 30 days, one started 40 days ago has expired and
// one started 10 days ago has not.
bool IsExpired(const UserSongData& song, int days) {
    return song.publishedAutoRemoveTimer <= (Clock::UtcNow() - TimeSpan::FromDays(days)).ticks;
}
}  // namespace

// ReturnBoolean tells whether there was an answer; the list then holds what lies under the key, or nothing of it.
Routine ServerPublishedSongsManager::ReadAgain(std::string key) {
    OnReadDatabase(m_MainDatabaseRef, key);
    co_await WhileBusy();
    // Without an answer the list stays as it was, and the caller sees that in ReturnBoolean.
    if (!ReturnBoolean()) co_return;
    // The old entry goes first because Add doesn't look for duplicates. Add also passes over a
    // record without a name, so a key that holds nothing simply leaves the song out. Sorting then
    // rebuilds m_Songs: a pointer from Find must not be used across this call.
    std::erase_if(m_Songs, [&](const UserSongData& song) { return song.serverPath == key; });
    Add(key, m_ExtraDataSnapshot.Root());
    SortPublishedSongs();
}

// After a write. Without an answer nobody knows what has come of it.
Routine ServerPublishedSongsManager::SeeResult(std::string key) {
    co_await ReadAgain(std::move(key));
    // The single record couldn't be read, so the entry may differ from the backend's, and only a
    // full load settles it.
    if (!ReturnBoolean()) ServerAssetsLoaderManager::Instance()->LoadAgain(ServerAssetsLoaderManager::EAssetType::PublishedSongs);
}

// ---- The player's own

Routine ServerPublishedSongsManager::PublishSong(UserSongData song) {
    const RaisedFlag occupied(m_IsOccupied);
    Init();
    const std::string key = song.GetServerPath();
    co_await ReadAgain(key);
    if (!ReturnBoolean()) co_return;
    // A record that is already there is never overwritten. It may be this very song, from an
    // earlier attempt whose answer was lost, or another one with the same key.
    if (!m_ExtraDataSnapshot.Root().IsObject()) {
        CountLevels(song);
        const StoreChanges record = RecordOf(song);
        PushData(m_MainDatabaseRef, key, record);
        co_await WhileBusy();
        if (ReturnBoolean()) {
            // The record is turned into JSON and read back through Add, so the new entry is built
            // by the same rules as one from the backend.
            Add(key, JsonDocument(StoreValue(record).AsJson()).Root());
            SortPublishedSongs();
        }
        // Runs after a failed write too, because that one may have arrived. ReadAgain replaces the
        // entry by its key, so the one added above doesn't appear twice.
        co_await SeeResult(key);
    }
    // Asks for the id and not for the key: if another song holds the key, this one isn't out and
    // doesn't count.
    if (IsExistSongWithId(song.uniqueId)) TrophyRoadManager::Instance()->SetPublishedSong(song.songName);
}

Routine ServerPublishedSongsManager::UnpublishSong(std::string uniqueId) {
    const RaisedFlag occupied(m_IsOccupied);
    if (!IsExistSongWithId(uniqueId)) co_return;
    // Copied out of the entry, which the next read replaces.
    const std::string key = Find(uniqueId)->serverPath;
    co_await ReadAgain(key);  // another song may have taken the key since
    // If the key now belongs to another song, reading it has dropped this id from the list.
    // Without the second test the other song's record would be removed.
    if (!ReturnBoolean() || !IsExistSongWithId(uniqueId)) co_return;
    co_await OnRemoveData(key);
    if (ReturnBoolean()) co_return Remove(uniqueId);
    co_await SeeResult(key);
}

Routine ServerPublishedSongsManager::ReadSongAgain(std::string uniqueId) {
    // The wait comes before the search, since whatever is still running may rebuild the list and
    // leave the pointer dangling.
    co_await WhileOccupiedOrBusy();
    const UserSongData* song = Find(uniqueId);
    // A song of the player's that isn't listed can be read too, for example when its publishing
    // got no answer.
    if (!song) song = UserSongManager::Instance()->GetMySongDataWithId(uniqueId);
    if (!song) co_return;
    const RaisedFlag occupied(m_IsOccupied);
    co_await ReadAgain(song->GetServerPath());
}

Routine ServerPublishedSongsManager::SetMySongAuthor(std::string uniqueId, std::string userName) {
    const std::optional<std::string> userId = ServerManager::Instance()->GetUserId();
    const std::string account = SaveManager::Instance()->GetPreviousServerUserId();
    UserSongData* song = Find(uniqueId);
    if (!song || !userId) co_return;
    // Who has signed out plays on as a guest, whom the account's other devices don't know.
    const std::string authorId = !account.empty() && song->userId == account ? account : *userId;
    if (song->userName == userName && song->userId == authorId) co_return;
    StoreChanges author;
    author["userName"] = userName;
    // The author's id is written only when it changes; a mere change of name leaves it out.
    if (song->userId != authorId) author["userId"] = authorId;
    PushData(m_MainDatabaseRef, song->serverPath, std::move(author));
    co_await WhileBusy();
    // Looked up anew, because the list may have been rebuilt or the song removed during the wait.
    song = Find(uniqueId);
    if (!song || !ReturnBoolean()) co_return;
    song->userName = userName;
    song->userId = authorId;
    // Neither field has a part in the order, so the list needs no sorting, just the notice.
    onSongsChanged.Raise();
}

// ---- Likes

std::string ServerPublishedSongsManager::GetMyPlayerIdForSongLikes() {
    const ServerManager& server = *ServerManager::Instance();
    if (!server.IsAnonymousConnection()) return server.GetMyUserId().value_or("");
    SaveManager& save = *SaveManager::Instance();
    const std::string account = save.GetPreviousServerUserId();
    const std::string earlier = account.empty() ? save.GetPreviousAnonymousUserId().value_or("") : account;
    // The backend takes a like only under an id that this device has proven.
    const std::optional<BackendUser>& user = server.Client().User();
    // For a guest, the earlier account comes before the earlier guest id. With account A and
    // present id G, the result is A if ownIds holds A, and otherwise G. While no user is known,
    // the earlier id is returned unproven, possibly empty.
    return !user || std::ranges::count(user->ownIds, earlier) > 0 ? earlier : user->userId;
}

bool ServerPublishedSongsManager::IsPublishedSongLiked(std::string_view uniqueId) const {
    const UserSongData* song = GetListedSong(uniqueId);
    return song && song->IsLikedByPlayer(LikeIdOn(*song));
}

bool ServerPublishedSongsManager::PushSongLikeAction(std::string_view uniqueId) {
    // Like dereferences Find without a test, so the song must be listed here. True means that the
    // change has begun, not that it has succeeded.
    if (!IsConnected() || IsOccupied() || !IsExistSongWithId(uniqueId)) return false;
    Like(std::string(uniqueId), !IsPublishedSongLiked(uniqueId));
    return true;
}

Routine ServerPublishedSongsManager::Like(std::string uniqueId, bool isLike) {
    const RaisedFlag occupied(m_IsOccupied);
    FrontLoadingFader::Instance()->Show(
        Content::Text(Join("shared_songs/ServerPublishedSongsManager/", isLike ? "Like Message" : "Unlike Message")));
    // A copy, as the list is rebuilt while this routine waits.
    const UserSongData song = *Find(uniqueId);
    co_await ReadAgain(song.serverPath);
    if (!ReturnBoolean() || !IsExistSongWithId(uniqueId)) co_return;

    if (isLike) {
        SetDataValue(m_MainDatabaseRef, LikeEntry(song), "1");
    } else {
        RemoveData(m_MainDatabaseRef, LikeEntry(song));
    }
    co_await WhileBusy();
    if (!ReturnBoolean()) {
        co_await SeeResult(song.serverPath);
        // The write may have arrived without its answer. It goes on to the count only if the list
        // now shows the wanted state.
        if (!IsExistSongWithId(uniqueId) || IsPublishedSongLiked(uniqueId) != isLike) co_return;
    }
    ReportLike(song.songName, isLike);

    // The number is a value of its own beside the players' entries, so it needs this second write.
    IncrementSongLikeDataValue(Join(song.serverPath, "/likes"), uniqueId, !isLike);
    co_await WhileBusy();
    if (UserSongData* listed = Find(uniqueId)) {
        MarkLike(*listed, isLike, LastOutcome() == Outcome::Done);
        SortPublishedSongs();
    }
    co_await SeeResult(song.serverPath);
}

// Earlier versions kept the ids of the liked songs in the save. Those likes have been counted.
Routine ServerPublishedSongsManager::PushOldPublishedSongLikes() {
    const std::string oldLikes = SaveManager::Instance()->GetSongsLiked();
    if (!IsConnected() || !IsDatabaseResultsDone() || oldLikes.empty()) co_return;
    const RaisedFlag occupied(m_IsOccupied);
    StoreChanges entries;
    for (const std::string& uniqueId : Unicode::Split(oldLikes, "..")) {
        UserSongData* song = Find(uniqueId);
        if (!song) continue;
        // Adding the id doesn't change what LikeIdOn returns, so the entry below gets the same
        // one. Songs no longer listed are passed over.
        song->AddLikedPlayer(LikeIdOn(*song));
        entries[LikeEntry(*song)] = "1";
    }
    if (entries.empty()) co_return;
    PushData(m_MainDatabaseRef, std::move(entries));
    co_await WhileBusy();
    // The old ids go only after an answer. Until then another call can send them again, which
    // merely writes the same "1" to the same places.
    if (ReturnBoolean()) SaveManager::Instance()->DeleteOldSongsLiked();
}

// ---- Songs that nobody likes. The backend lets only their author and administrators do this.

Routine ServerPublishedSongsManager::RemoveUnlikedSongs() {
    // Collected first, because UnpublishSong changes m_Songs and would break the loop over it.
    std::vector<std::string> expired;
    for (const UserSongData& song : m_Songs) {
        if (song.Likes() > 0) continue;
        // No timer is stored yet, so one starts now. The listed song keeps its 0 until it is read
        // again.
        if (song.publishedAutoRemoveTimer == 0) {
            SetDataValue(m_MainDatabaseRef, Join(song.serverPath, "/autoRemoveTimer"), Join(Clock::UtcNow().ticks));
        } else if (IsExpired(song, autoRemoveDays)) {
            expired.push_back(song.uniqueId);
        }
    }
    for (const std::string& uniqueId : expired) co_await UnpublishSong(uniqueId);
}
