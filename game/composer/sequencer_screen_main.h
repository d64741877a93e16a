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
    const std::string& Name() const { return m_Name; }
    bool IsUnnamed() const;  // the child has never saved it, but a pause may have stored it
    std::string StoredName() const { return m_StoredId.empty() ? "" : m_Name; }  // among the own songs
    void OnSaveSong();
    void OnSaveBeforeExit();
    void SaveToLibrary(const std::string& songName);
    void OnPausedAction();  // keeps what has changed on the desk, whichever screen or pop-up shows

    // ---- The hint of the screen that shows, where one is due
    void ActivateTutorials();
    void DeactivateTutorials();

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnRoutineFailed(std::string_view routine) override;  // whatever it was, the song stays in reach

private:
    void LoadSong();
    bool TakeUpDraft();
    void BeginSaving();
    void KeepDraft(bool isPutAway);
    void StoreUnnamed();
    void Store(const std::string& songName, const SequencerSong& song);
    void KeepDraftIfDue();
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
    std::string m_Name;        // of the own song that this one was opened from, or last saved as; else a free one
    std::string m_StoredId;    // that song's
    std::string m_SongBefore;  // on the desk, where this one was never saved
    int m_Turn = 0;            // whose it is
    float m_SecondsToDraft = 0;
    bool m_IsOpen = false, m_IsSongSaved = true, m_IsDraftDue = false, m_IsDesk = false;
};
