#pragma once

#include <span>

#include "engine/objects/component.h"
#include "game/library/songs/user_song_data.h"

// The player's own songs. Every change is saved at once. A pointer to a song is good until one is added, removed or reloaded:
// across frames keep its id. Names may repeat, and the first of a name answers: where the song is known, go by its id.
class UserSongManager : public SingletonComponent<UserSongManager> {
public:
    Event<> onSongsChanged;  // one was added, saved, renamed or removed, or all were read anew

    void Init();
    bool IsReady() const { return m_IsReady; }
    bool ReloadMyNewSongs();  // from the save; false where that holds what is here already
    void SaveMySongs();

    // ---- Changes
    void UpdateMySong(std::string_view songName, const SequencerSong& song);  // keeps id, likes and levels; or adds it
    // The same for a song whose notes have changed: it gets a new id, so what was solved of its puzzles is not carried over.
    void ReplaceMySong(std::string_view songName, const SequencerSong& song);
    void UpdateMySongLevelCount(std::string_view songId, int mapLevelCount);
    void RemoveMySong(std::string_view songName);
    void RemoveMySongWithId(std::string_view songId);
    void RenameMySong(std::string_view oldSongName, std::string_view newSongName);
    void RenameMySongWithId(std::string_view songId, std::string_view newSongName);
    // These three don't save. Without a user name it is the player's.
    UserSongData MakeMySong(std::string_view songName, const SequencerSong& song, std::string_view username = {}) const;
    UserSongData& AddMySongToList(std::string_view songName, const SequencerSong& song, std::string_view username = {});
    void CopySongDataToMyList(const UserSongData& originalData);  // a published one

    // ---- Looking up; none where there is no such song
    std::span<UserSongData> UserSongs() { return m_UserSongs; }  // may be sorted
    std::vector<std::string> GetMySongNames() const;
    UserSongData* GetMySongDataWithName(std::string_view songName);
    UserSongData* GetMySongDataWithId(std::string_view songId);
    std::string GetMySongId(std::string_view songName);  // empty for none
    bool IsExistsMySong(std::string_view songName) { return GetMySongDataWithName(songName); }
    bool IsMySongId(std::string_view songId) { return GetMySongDataWithId(songId); }
    bool IsMySongEmpty(std::string_view songId);

    // ---- Published songs: user_song_publishing.cpp. Until their list is ready, none is found.
    Routine PublishUserSong(std::string songId);  // IsMySongPublishedWithId then tells what has come of these two
    Routine RemovePublishedSong(std::string songId);
    Routine UpdateUserName(bool isFrontFader, bool isReloadPublishedSongs = true);
    Routine StampArtistName();          // on all own songs and their published copies
    Routine ValidateSharedSongs();      // ends when the list is ready, or can't be had
    Routine WaitPublishedSongs();       // the same behind the overlay
    Routine CheckLostPublishedSongs();  // brings back those that are missing here
    const UserSongData* GetSharedSongDataWithId(std::string_view songId) const;
    const UserSongData* GetMyOrSharedSongWithId(std::string_view songId);
    int GetMyOrSharedSongTempoWithId(std::string_view songId);
    std::string GetMyOrSharedSongNameWithId(std::string_view songId);
    std::vector<std::string> GetSharedSongInstruments(std::string_view songId) const;
    bool IsSongPublishedWithName(std::string_view songName) const;
    bool IsMySongPublishedWithId(std::string_view songId) const;
    bool IsMySongPublishedWithName(std::string_view songName);
    bool IsPublishing() const { return m_IsPublishing; }

    // ---- The names under which the songs appear: artist_names.cpp
    std::string GetPlayerDefaultName() const;
    std::string GetPlayerArtistName() const;   // empty while the player has chosen none
    std::string FindPlayerArtistName() const;  // the default name then

private:
    void LoadMyNewSongs();
    void LoadMyOldSongs();
    void Stamp(UserSongData& record, const SequencerSong& song, std::string_view username) const;
    bool StampAuthor(UserSongData& song) const;  // false where it bore that name and id already
    void Rename(UserSongData* song, std::string_view newSongName);
    void Remove(const UserSongData* song);

    std::vector<UserSongData> m_UserSongs;
    std::string m_StoredText;  // as it was last read or written
    bool m_IsReady = false, m_IsPublishing = false;
};
