#pragma once

#include <span>

#include "game/backend/data/server_database_action_manager.h"
#include "game/library/songs/user_song_data.h"

// The songs that players have published, and their likes. They are there once the ServerAssetsLoaderManager has finalised them.
// A pointer to one is good until the list changes: across frames keep its id.
class ServerPublishedSongsManager : public SingletonComponent<ServerPublishedSongsManager, ServerDatabaseActionManager> {
public:
    std::string invalidCharacters = "!\"#¤%&/=?`@£$€{[]}()\\,.'*¨^~+:|";  // never part of a key that is made from a name
    int autoRemoveDays = 3;
    bool enableAutoRemoveTimer = false;  // songs that nobody likes go after those days
    Event<> onSongsChanged;

    void ForgetDatabaseRead();  // so that the next read is another account's
    void CreateDatabaseResults() override;
    void TakeIn(Json songs);  // in place of those that there are
    void SortPublishedSongs();
    void UpdateNewSongs();

    // ---- The lists: more likes first, then by name. Settings and tracks are only there in what GetPublishedSongData answers.
    std::span<const UserSongData> PublishedSongs() const { return m_Songs; }
    std::span<const int> NewSongs() const { return m_NewSongs; }  // places in that list
    bool IsEmptyList() const { return m_Songs.empty(); }
    const UserSongData* GetPublishedSongData(std::string_view uniqueId);
    const UserSongData* GetListedSong(std::string_view uniqueId) const;
    bool IsExistSongWithId(std::string_view uniqueId) const { return GetListedSong(uniqueId); }
    bool IsExistSongWithName(std::string_view songName) const;
    int GetSongLikesWithId(std::string_view uniqueId) const;  // -1 where there is no such song
    std::optional<std::string> GetUserIdWithArtistName(std::string_view userName) const;
    std::vector<std::string> GetPublishedSongUserNames() const;
    bool IsInvalidCharacter(char32_t letter) const;

    // ---- Changes: published_song_changes.cpp. Wait with WhileOccupiedOrBusy; the list then says what has come of it.
    Routine PublishSong(UserSongData song);
    Routine UnpublishSong(std::string uniqueId);
    Routine ReadSongAgain(std::string uniqueId);  // the list may hold one that was taken back, or lack one of the player's
    Routine SetMySongAuthor(std::string uniqueId, std::string userName);  // and this player's id
    bool PushSongLikeAction(std::string_view uniqueId);  // likes it, or takes that back; false where it can't begin
    bool IsPublishedSongLiked(std::string_view uniqueId) const;
    static std::string GetMyPlayerIdForSongLikes();
    Routine PushOldPublishedSongLikes();

protected:
    void OnCreate() override;

private:
    UserSongData* Find(std::string_view uniqueId) { return const_cast<UserSongData*>(GetListedSong(uniqueId)); }
    void Add(std::string_view key, Json record);
    void Remove(std::string_view uniqueId);
    Routine Finalize();
    Routine RemoveUnlikedSongs();
    Routine ReadAgain(std::string key);
    Routine SeeResult(std::string key);
    Routine Like(std::string uniqueId, bool isLike);

    std::vector<UserSongData> m_Songs;
    std::vector<int> m_NewSongs;
};
