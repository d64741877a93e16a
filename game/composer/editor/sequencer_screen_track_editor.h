/*
 * Declares the screen on which the notes of one track are edited, with buttons for note length,
 * marked scale, solo and wiping the track. Open is given a track number, and the private state
 * keeps one number beside the open, solo and pentatonic flags, so a single instance serves one
 * track at a time. It is also a Recovers, and overrides OnRoutineFailed to be told of a failed
 * routine by name.
 */
#pragma once

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"
#include "game/music/song/sequencer_song.h"

class MusicianCard;
class NoteGrid;
class PaperButton;
class SequencerQuestionPopUp;
class SequencerTrack;

// The composer's second screen: the grid of one track, and the buttons beside it.
class SequencerScreenTrackEditor : public SingletonComponent<SequencerScreenTrackEditor>, public Recovers {
public:
    std::vector<Ref<Object>> screenObjects;
    Ref<NoteGrid> grid;
    Ref<MusicianCard> card;
    std::vector<Ref<PaperButton>> toggleNoteSize;  // quarters, eighths, sixteenths
    Ref<PaperButton> toggleMajor, toggleMinor, togglePentatonic, toggleSolo;
    Ref<SequencerQuestionPopUp> deleteNotesPopUp;

    void Open(int trackNumber);  // in solo
    void Close();
    bool IsOpen() const { return m_IsOpen; }
    SequencerTrack& Track() const;
    void ReleaseNoteBlockTouches();

    // The argument is not an index into toggleNoteSize: sixteenths sit at index 2 there but are
    // passed as 4.
    void OnNoteSize(int noteSteps);  // columns in a beat: 1, 2 or 4
    void OnMajorToggle();
    void OnMinorToggle();
    void OnPentatonicToggle();
    void OnSoloToggle();
    void OnDeleteNotes();
    void DeleteAllNotes();

protected:
    void OnStart() override;
    void OnRoutineFailed(std::string_view routine) override;

private:
    void EnableContainer(bool enable);
    Routine FadeToMainScreen();
    void UncoverMainScreen();
    void ChangeNoteLength(int noteSteps);
    void SetSolo(bool isSolo);
    void ToggleMarkedScale(ScaleType scaleType);
    void RefreshScaleToggles();
    void OnNoteAdded(GridNote note);
    void OnNoteRemoved(GridNote note);
    void CountInProfile();

    int m_TrackNumber = 0;
    bool m_IsOpen = false, m_IsSolo = false, m_IsPentatonic = false;
};
