#pragma once

#include <span>
#include <string>
#include "game/core/stand_in.h"
#include "game/music/song/sequencer_song.h"

class Button;

class LibraryScreen : public PopUpStandIn<LibraryScreen> {
public:
    virtual void OpenSongsLibrary() { isOpen = true; }
    virtual void ShowPublishedSongs() {}
    virtual void ShowNewSongs() {}
    virtual void ClearMySongs() {}
    virtual void ShowTemplates() {}
    virtual void OnInternetReconnect() {}
    virtual void OnBuyItem(Button&) {}
    virtual void OnPracticeModeInstrument(std::string_view /*instrumentName*/) {}
    virtual void MySongBackToPreviousAction() {}
    virtual void SongTemplateBackToPreviousAction() {}
};

class PublishedSongItemsManager : public ResidentStandIn<PublishedSongItemsManager> {
public:
    int songListMax = 20;  // on one page
};

struct SongTemplateData : SequencerSong {
    std::string serverPath;
};

// One of the player's songs, or a published one.
struct UserSongData : SequencerSong {
    ScaleType songInfoScaleType = ScaleType::Major;  // the one that is shown for it
    std::string jsonMainData, jsonTracksData;        // as they are stored
    std::string songName, userName;
    std::string uniqueId;
};

// The player's own songs.
class UserSongManager : public ResidentStandIn<UserSongManager> {
public:
    virtual std::span<const UserSongData> UserSongs() const { return {}; }
    virtual std::vector<std::string> GetMySongNames() const { return {}; }
    virtual const UserSongData* GetMySongDataWithName(std::string_view /*songName*/) const { return nullptr; }
    virtual const UserSongData* GetMySongDataWithId(std::string_view /*songId*/) const { return nullptr; }
    virtual void UpdateMySong(std::string_view /*songName*/, const SequencerSong&) {}  // or adds it; then saves all
    virtual int GetMyOrSharedSongTempoWithId(const std::string& /*songId*/) const { return 120; }
    virtual std::string GetMyOrSharedSongNameWithId(const std::string& /*songId*/) const { return ""; }
    bool IsMySongId(std::string_view songId) const { return GetMySongDataWithId(songId); }
    virtual std::vector<std::string> GetSharedSongInstruments(std::string_view /*songId*/) const { return {}; }
    virtual void ReloadMyNewSongs() {}  // from the save
    virtual void UpdateUserName(bool /*isFrontFader*/, bool /*isReloadPublishedSongs*/ = true) {}
    virtual void CheckLostPublishedSongs() {}
    bool IsPublishing() const { return false; }

    // These are real: artist_names.cpp.
    std::string GetPlayerDefaultName() const;
    std::string GetPlayerArtistName() const;   // empty while the player has chosen none
    std::string FindPlayerArtistName() const;  // the default name then
};
