#pragma once

#include <span>
#include <string>
#include "game/core/stand_in.h"
#include "game/music/song/sequencer_song.h"
#include "game/library/songs/user_song_manager.h"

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
