#pragma once

#include "engine/objects/component.h"
#include "game/core/stand_in.h"
#include "game/types/composer_types.h"

class SequencerTrackAudioController;

// The list of tracks.
class SequencerScreenMain : public PopUpStandIn<SequencerScreenMain> {
public:
    virtual void PlaySongColumn(int /*startColumn*/, int /*endColumn*/) {}  // shows their notes playing
    virtual void StopPlaying() {}
    virtual void OnPausedAction() {}     // saves the song, if this screen is the active one
    virtual void SetTracksUnlocked() {}  // the further tracks were bought
    virtual void OnResetSong() {}
    virtual void OnSaveSong() {}
    virtual void ActivateTutorials() {}  // hides its hint, and shows the one that is still due
};

// The note grid.
class SequencerScreenTrackEditor : public PopUpStandIn<SequencerScreenTrackEditor> {
public:
    virtual void PlayColumn(int /*gridX*/) {}
    virtual void StopPlaying() {}
    virtual float GetLocalGridCoordinateX(int /*gridX*/, bool /*isLeftSide*/, bool /*isRightSide*/) const { return 0; }
    virtual void OnPausedAction() {}  // saves track and song, if this screen is the active one
};

class SequencerEditorPlayheadPanel : public StandIn<SequencerEditorPlayheadPanel> {
public:
    virtual void SetPlayheadGridX(float /*currentGridSlotValue*/) {}
    virtual void StopTrack() {}
};

// Moves the note grid's camera with the playhead.
class SequencerPlayheadFollowController : public StandIn<SequencerPlayheadFollowController> {
public:
    virtual void SetActive(bool /*enable*/) {}
    virtual void SetResetCameraPosition() {}
};

// They mark the rows of a scale in a chromatic grid.
class SequencerMajorToggle : public StandIn<SequencerMajorToggle> {
public:
    virtual void CallToggle() {}
    bool IsTogglePressed() const { return false; }
};

class SequencerMinorToggle : public StandIn<SequencerMinorToggle> {
public:
    virtual void CallToggle() {}
    bool IsTogglePressed() const { return false; }
};

// A row of the list of tracks.
class SequencerTrackPanel : public Component {
public:
    int trackNumber = 0;

    virtual SequencerTrackAudioController* TrackAudioController() { return nullptr; }
    virtual void SaveTrack() {}  // through SequencerManager::SaveTrackData
};

// A note on the grid, or its mark in such a row.
class NoteSequencer : public Component {
public:
    int gridX = 0, gridY = 0;

    virtual int CurrentNoteLengthSteps() const { return 1; }
    void SetPosition(int x, int y) { gridX = x, gridY = y; }
};

class SequencerSaveSongPopUp : public StandIn<SequencerSaveSongPopUp> {
public:
    bool isSongNameGiven = false;
    std::string givenSongName;
};

class RecordVideo : public StandIn<RecordVideo> {
public:
    virtual void OnRecord() {}  // starts or stops
    virtual void StopRecording() {}
    virtual bool IsRecording() const { return false; }
    virtual bool IsShareDialogOpen() const { return true; }
};
