#pragma once

#include "game/composer/composer_types.h"
#include "game/core/stand_in.h"

// The list of tracks.
class SequencerScreenMain : public StandIn<SequencerScreenMain> {
public:
    virtual void OnPausedAction() {}  // saves the song, if this screen is the active one
    virtual void OnResetSong() {}
    virtual void OnSaveSong() {}
};

// The note grid.
class SequencerScreenTrackEditor : public StandIn<SequencerScreenTrackEditor> {
public:
    virtual void OnPausedAction() {}  // saves track and song, if this screen is the active one
};

class SequencerSaveSongPopUp : public StandIn<SequencerSaveSongPopUp> {
public:
    bool isSongNameGiven = false;
};

class RecordVideo : public StandIn<RecordVideo> {
public:
    virtual void StopRecording() {}
};
