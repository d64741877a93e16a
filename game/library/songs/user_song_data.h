#pragma once

#include <cstdint>
#include <optional>

#include "game/music/song/sequencer_song.h"

// A song made in the composer: one of the player's, or a published one. The texts are what is stored; Load derives the rest.
// The SequencerSong holds what this build can play; the texts also keep what it can't.
struct UserSongData : SequencerSong {
    std::string uniqueId, userName, songName, songGenre, likes;
    std::string jsonMainData, jsonTracksData, mapLevelCount, songDifficulty;
    std::string serverPath, publishedTimestamp, userId, songInfoScaleType;
    static constexpr int64_t Unasked = -1;
    int64_t changes = 0;   // by the child, since it has this id; Unasked where it has never saved, named or published it
    std::string madeFrom;  // the id of the own song whose unsaved changes the composer keeps in this one

    UserSongData() = default;
    UserSongData(const SequencerSong& song) : SequencerSong(song) {}  // without texts

    static std::optional<UserSongData> FromText(std::string_view json);  // loaded; none where it is unreadable
    std::string Text() const;                                            // never holds the store's border between songs

    // The song's length is raised to hold all its notes. False where neither text, or the level count, can be read.
    bool Load();

    // ---- The song
    SequencerSong WholeSong() const;           // also the tracks of unknown instruments, and notes on rows that theirs lack
    void SaveSong(const SequencerSong& song);  // writes both texts
    int GetSongTempo() const { return static_cast<int>(songMainData.tempo); }
    bool IsEmpty() const;  // it has no note

    ScaleType SongDataScaleType() const { return songMainData.scaleType; }
    Note SongDataScaleKey() const { return songMainData.scaleKey; }
    ScaleType SongInfoScaleType() const { return m_SongInfoScaleType; }  // the one that is shown for it
    void SetSongInfoScaleType(ScaleType scaleType);
    void SaveSongInfoScaleType();  // the song's own; for a chromatic one that which the composer marks
    void ActivateSongPackScale() const;

    EWorldType Genre() const { return m_Genre; }
    void SetGenre(EWorldType genre) { m_Genre = genre; }
    void UpdateSongGenre();  // from the instruments
    ESongDifficulty Difficulty() const { return ESongDifficulty::Easy; }

    int MapLevelCount() const { return m_MapLevelCount; }  // -1 while no levels were cut from it
    void SetMapLevelCount(int levelCount);
    void ResetMapLevelCount() { SetMapLevelCount(-1); }

    // ---- Published
    const std::string& GetServerPath() const { return serverPath.empty() ? songName : serverPath; }
    void CreateServerPath();  // from the name; may differ each time
    int64_t PublishedTimestamp() const { return m_PublishedTicks; }
    void SetPublishedTimestamp(std::string_view ticks);

    int Likes() const { return m_Likes; }
    void SetLikes(int newLikes);
    void ResetLikes() { SetLikes(0); }
    bool IsLikedByPlayer(std::string_view playerId) const;
    void AddLikedPlayer(std::string_view playerId);  // these two leave the count alone
    void RemoveLikedPlayer(std::string_view playerId);
    void SetSongLiked(std::string_view playerId);
    void SetSongUnliked(std::string_view playerId);

    int64_t publishedAutoRemoveTimer = 0;  // these two are the published list's, and are not stored
    int sortedListIndex = 0;

private:
    void KeepPlayable(SequencerSong whole);

    ScaleType m_SongInfoScaleType = ScaleType::Major;
    EWorldType m_Genre = EWorldType::Natural;
    int m_Likes = 0, m_MapLevelCount = -1;
    int64_t m_PublishedTicks = 0;
    std::vector<std::string> m_LikedPlayers;
};
