#pragma once

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"
#include "game/composer/written_notes.h"
#include "game/music/theory/note.h"
#include "game/types/music_types.h"

class ScrollView;
class SequencerQuestionPopUp;
class SequencerRuler;
class SequencerTrackPanel;
class TutorialButtonTap;
struct UserSongData;

// The composer's first screen, the list of tracks. It chooses the song as the scene starts, and saves it.
class SequencerScreenMain : public SingletonComponent<SequencerScreenMain>, public Recovers {
public:
    std::vector<Ref<Object>> screenObjects;  // hidden while a track is edited
    Ref<ScrollView> trackList;
    Ref<Object> addTrackPanel, unlockTracksPanel;  // at most one ends the list
    Ref<SequencerRuler> ruler;
    Asset<Template> trackPanel;
    Ref<SequencerQuestionPopUp> exitSavePopUp, resetSongPopUp;
    Ref<TutorialButtonTap> tutorialTapTrack;
    Ref<Object> tutorialBubbleTrack;
    std::string templateSongReverse;

    bool IsOpen() const { return m_IsOpen; }  // shown, with all its rows
    const std::vector<Ref<SequencerTrackPanel>>& ActiveTracks() const { return m_ActiveTracks; }

    void SwitchToMainScreen();  // in the song's scale, once a transposition has ended
    Routine WaitForRows();
    void OpenTrackEditor(int trackNumber);
    void StopPlaying();
    void Close();  // asks first where something would be lost
    void ExitToHub();

    // ---- Changing the song
    void StartAddTrack() { ChooseInstrument(0); }
    Routine ChooseInstrument(int trackNumber);  // 0: for a new track
    void RemoveTrack(int trackNumber);
    void SetTracksUnlocked();
    Routine ChangeScale(ScaleType scaleType, Note scaleKey);  // the notes follow
    Routine OnReverseSong();
    void OnResetSong();
    void OnResetSongConfirmed();
    void OpenSettings();

    // ---- Saving: song_saving.cpp
    bool IsSongSaved() const { return m_IsSongSaved; }
    void SetSongChanged();
    std::string StoredName() const;   // among the own songs; empty for none
    std::string UnsavedName() const;  // of the own song in which a pause stores what is unsaved; until then it is free
    std::string Name() const { return StoredName().empty() ? m_Name : StoredName(); }
    void OnSaveSong();
    void OnSaveBeforeExit();
    void SaveToLibrary(const std::string& songName);
    void OnPausedAction();  // keeps what has changed, whichever screen or pop-up shows
    void PutAway();         // what is unsaved, among the own songs; a finger may go on with it

    // ---- The hint of the screen that shows, where one is due
    void ActivateTutorials();
    void DeactivateTutorials();

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnRoutineFailed(std::string_view routine) override;  // whatever it was, the song stays in reach

private:
    void LoadSong();
    void LoadOwnSong();
    void BeginSaving();
    void FollowName();
    const UserSongData* Saved() const;    // the own song that the child has opened or saved
    const UserSongData* Unsaved() const;  // the one in which a pause has stored what is unsaved
    bool IsWhole() const;
    void KeepDraft();  // on the desk, where it outlives a kill
    void KeepDraftIfDue();
    void DropChanges();
    void LeaveDesk();
    void ShowScreen(bool show);
    Routine OnLoadTracks();
    Routine OnOpenTrackEditor(int trackNumber);
    void ShowRow(size_t index, int trackNumber);
    void LoadAddTrackPanel();
    void TakeInstrument(int trackNumber, const std::string& instrumentName);

    std::vector<Ref<SequencerTrackPanel>> m_ActiveTracks;
    RoutineHandle m_Loading;
    WrittenNotes m_WrittenNotes;
    std::string m_Name;     // with which it was opened
    std::string m_SavedId;  // of the own song that the child has opened or saved
    int m_Turn = 0;         // whose it is
    float m_SecondsToDraft = 0;
    bool m_IsOpen = false, m_IsSongSaved = true, m_IsDraftDue = false, m_IsDesk = false;
};
