/*
 * Holds the published songs in memory, sorted by likes, and answers questions about them.
 * CreateDatabaseResults turns the snapshot of a read into entries by way of TakeIn and Add, and
 * Finalize does the upkeep before the results count as done. After songs are added or removed,
 * SortPublishedSongs has to run, because sortedListIndex and m_NewSongs are places in m_Songs. It
 * rebuilds that vector, so earlier pointers and places are void, and it ends by raising
 * onSongsChanged. A song's notes are parsed only when GetPublishedSongData asks for them.
 */
#include "game/library/shared/server_published_songs_manager.h"

#include "engine/data/unicode.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/shared/published_song_items_manager.h"
#include "game/library/songs/user_song_manager.h"

COMPONENT(ServerPublishedSongsManager, ServerDatabaseActionManager, invalidCharacters, autoRemoveDays, enableAutoRemoveTimer)

namespace {
constexpr int LongestName = 40;
constexpr int MostLevels = 999;

std::string TextOf(Json value) { return value.AsText().value_or(""); }

// Whatever was stored, it fits a line.
std::string NameOf(Json value) {
    std::string name = TextOf(value);
    if (name.size() > LongestName) name = std::string(Unicode::Left(name, LongestName));
    // Line breaks and tabs become spaces. The letter is taken as unsigned, or the bytes of letters
    // beyond ASCII could be negative and be replaced too.
    std::ranges::replace_if(
        name, [](unsigned char letter) { return letter < ' '; }, ' ');
    return name;
}

int CountOf(Json value, int least, int most) {
    // Limited in 64 bits before the cast. A level count of 1500 becomes 999 and a missing one -1;
    // likes of -5 become 0.
    return static_cast<int>(std::clamp<int64_t>(value.AsInteger().value_or(least), least, most));
}
}  // namespace

// The composer must know which songs are out, since it never saves over one of those.
void ServerPublishedSongsManager::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, [](ESceneType next) {
        constexpr auto Songs = ServerAssetsLoaderManager::EAssetType::PublishedSongs;
        if (next == ESceneType::Sequencer) ServerAssetsLoaderManager::Instance()->FinalizeServerAssets(Songs);
    });
}

// ---- Taking them in

void ServerPublishedSongsManager::ForgetDatabaseRead() {
    RestartDatabaseRead();
    m_MainDataSnapshot.reset();
}

void ServerPublishedSongsManager::CreateDatabaseResults() {
    // Kept, it would be large, and taken for the answer of the next read if that fails.
    if (const auto answer = std::exchange(m_MainDataSnapshot, std::nullopt)) TakeIn(answer->Root());
    // Not awaited, so the results may be done only some time after this returns.
    Finalize();
}

void ServerPublishedSongsManager::TakeIn(Json songs) {
    m_Songs.clear();
    m_Songs.reserve(songs.Size());
    for (const JsonMember entry : songs) Add(entry.key, entry.value);
    SortPublishedSongs();
}

// Only what a row shows is read here: the notes of thousands of songs would hold the game up.
void ServerPublishedSongsManager::Add(std::string_view key, Json record) {
    std::string name = NameOf(record["songName"]);
    if (name.empty()) return;
    UserSongData& song = m_Songs.emplace_back();
    song.songName = std::move(name);
    song.serverPath = key;
    song.uniqueId = TextOf(record["uniqueId"]);
    // The key stands in for a missing id, so the song can still be found.
    if (song.uniqueId.empty()) song.uniqueId = key;
    song.userId = TextOf(record["userId"]);
    song.userName = NameOf(record["userName"]);
    song.songGenre = TextOf(record["songGenre"]);
    song.SetGenre(Enum::Parse<EWorldType>(song.songGenre));
    song.songDifficulty = TextOf(record["songDifficulty"]);
    song.jsonMainData = TextOf(record["jsonMainData"]);
    song.jsonTracksData = TextOf(record["jsonTracksData"]);
    song.SetLikes(CountOf(record["likes"], 0, std::numeric_limits<int>::max()));
    song.SetMapLevelCount(CountOf(record["mapLevelCount"], -1, MostLevels));
    song.SetPublishedTimestamp(TextOf(record["publishedTimestamp"]));
    // 0 stands for no timer, and RemoveUnlikedSongs then starts one.
    song.publishedAutoRemoveTimer = record["autoRemoveTimer"].AsInteger().value_or(0);
    for (const JsonMember like : record["playerLikes"]) {
        // "1" is what a like is written as; an entry with another value isn't one.
        if (TextOf(like.value) == "1") song.AddLikedPlayer(like.key);
    }
}

void ServerPublishedSongsManager::Remove(std::string_view uniqueId) {
    // The id is copied because the view may point into one of these songs, whose text moves or
    // goes while the vector is being compacted.
    std::erase_if(m_Songs, [id = std::string(uniqueId)](const UserSongData& song) { return song.uniqueId == id; });
    SortPublishedSongs();
}

Routine ServerPublishedSongsManager::Finalize() {
    if (enableAutoRemoveTimer) co_await RemoveUnlikedSongs();
    if (SaveManager::Instance()->IsUpdatePlayerArtistName()) {
        co_await UserSongManager::Instance()->StampArtistName();
        // Lowered only after the stamping has ended, so if the game stops before that, the name is
        // still due at the next start.
        SaveManager::Instance()->SaveUpdatePlayerArtistName(false);
    }
    // Comes last, so whoever waits for the results also waits for the upkeep.
    m_IsDatabaseResultsDone = true;
}

// ---- Their order

void ServerPublishedSongsManager::SortPublishedSongs() {
    std::vector<UserSongData*> order;
    for (UserSongData& song : m_Songs) order.push_back(&song);
    // Songs B with 5 likes, C with 9 and A with 5 come out as C, A, B. Pointers are sorted, so
    // each song itself moves just once, below.
    std::ranges::stable_sort(order, [](const UserSongData* first, const UserSongData* second) {
        if (first->Likes() != second->Likes()) return first->Likes() > second->Likes();
        return Unicode::IsBefore(first->songName, second->songName);
    });
    std::vector<UserSongData> sorted;
    sorted.reserve(order.size());
    for (UserSongData* song : order) {
        song->sortedListIndex = static_cast<int>(sorted.size());
        sorted.push_back(std::move(*song));
    }
    m_Songs = std::move(sorted);
    UpdateNewSongs();
}

void ServerPublishedSongsManager::UpdateNewSongs() {
    m_NewSongs.clear();
    for (const UserSongData& song : m_Songs) {
        if (song.PublishedTimestamp() > 0) m_NewSongs.push_back(song.sortedListIndex);
    }
    const size_t count = std::min<size_t>(m_NewSongs.size(), PublishedSongItemsManager::Instance()->newSongListMax);
    // Picks the newest, and the later sort puts their places back in the order of likes. With a
    // maximum of 2 and the times 50, 90, 0, 70 at places 0 to 3, place 2 is left out beforehand, 1
    // and 3 are picked, and the result is 1, 3.
    std::ranges::partial_sort(m_NewSongs, m_NewSongs.begin() + count, std::greater(),
                              [this](int place) { return m_Songs[place].PublishedTimestamp(); });
    m_NewSongs.resize(count);
    std::ranges::sort(m_NewSongs);
    onSongsChanged.Raise();
}

// ---- Asking

const UserSongData* ServerPublishedSongsManager::GetListedSong(std::string_view uniqueId) const {
    const auto song = std::ranges::find(m_Songs, uniqueId, &UserSongData::uniqueId);
    return song == m_Songs.end() ? nullptr : &*song;
}

const UserSongData* ServerPublishedSongsManager::GetPublishedSongData(std::string_view uniqueId) {
    UserSongData* song = Find(uniqueId);
    // A length of 0 bars marks a song whose notes haven't been read. Once loaded they stay with
    // the entry, until ReadAgain or TakeIn replaces it.
    const bool isUnread = song && song->songMainData.songLengthBars == 0;
    if (isUnread && !song->Load()) {  // it stays in the list, as an empty song
        song->KeepWhatIsSound();
        song->UpdateSongGenre();
    }
    return song;
}

bool ServerPublishedSongsManager::IsExistSongWithName(std::string_view songName) const {
    return std::ranges::find(m_Songs, songName, &UserSongData::songName) != m_Songs.end();
}

int ServerPublishedSongsManager::GetSongLikesWithId(std::string_view uniqueId) const {
    const UserSongData* song = GetListedSong(uniqueId);
    // -1 tells a song that isn't listed from one without likes.
    return song ? song->Likes() : -1;
}

std::optional<std::string> ServerPublishedSongsManager::GetUserIdWithArtistName(std::string_view userName) const {
    for (const UserSongData& song : m_Songs) {
        // If several ids use the same name, the one with the best-placed song is returned.
        if (song.userName == userName && !song.userId.empty()) return song.userId;
    }
    return std::nullopt;
}

std::vector<std::string> ServerPublishedSongsManager::GetPublishedSongUserNames() const {
    std::vector<std::string> names;
    // One name for each song, so an author with three songs appears three times.
    for (const UserSongData& song : m_Songs) names.push_back(song.userName);
    return names;
}

bool ServerPublishedSongsManager::IsInvalidCharacter(char32_t letter) const {
    // The letter is encoded first, as it may take several bytes in the string.
    return invalidCharacters.find(Unicode::Encode(letter)) != std::string::npos;
}
