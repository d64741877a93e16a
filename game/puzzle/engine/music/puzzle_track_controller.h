#pragma once

#include <span>

#include "engine/objects/component.h"
#include "game/music/song/track_audio_controller.h"
#include "game/music/song/track_note_controller.h"
#include "game/puzzle/engine/music/puzzle_track_progress.h"

class PuzzleController;

// Plays a puzzle's music: in slot 0 the answer that the player has built, in the others its accompaniment.
class PuzzleTrackController : public SingletonComponent<PuzzleTrackController> {
public:
    using Steps = std::span<const Ref<Object>>;  // of an answer, from left to right: blocks and slots
    using Tracks = std::span<const SequencerTrackData* const>;

    // ---- For each puzzle, in this order. Widths are columns.
    void Clear();
    void SetPuzzleMainTrack(int mainGridSlotCountX, int backgroundGridSlotCountX);
    void SetPuzzleBackgroundTracks(const PuzzleController& puzzleController);
    void AddPuzzleBackgroundTracks(Tracks tracksData, int trackCount, int firstBarNumber);  // the first that have notes
    void AddPuzzleBackgroundTracks(Tracks tracksData, std::span<const int> trackNumbers, int firstBarNumber,
                                   bool isOldCustomSong);

    // ---- Whenever the answer changes. It ends at its first empty slot.
    void UpdateMainTrackNotes(Steps noteObjects);
    void UpdateMainTrackNotes(Steps noteObjects, int lastValidIndex);
    void UpdateMainTrackMelodies(Steps songStepObjects);

    // ---- Playing
    void PlayMainTrack();
    void PlayBackgroundTracks();
    void PauseTracks();
    void ResumeTracks();
    void StopTracks();
    void StopMainTrack();         // the accompaniment too; a musician who is at the last note finishes it
    void StopBackgroundTracks();  // they fade out
    void UpdateTempo();
    bool IsPlaying() const { return m_IsPlaying; }
    bool IsMainTrackPlaying() const { return m_Slots[0].player.IsPlaying(); }
    void StopAnimationSync();  // the creature rests

    // ---- For the tracks' players
    const PlayClock* GetPuzzleTrackProgress(int index) const { return &m_Slots.at(index).progress; }
    bool IsJokerNoteGridX(int gridX) const { return m_Jokers.contains(gridX); }
    Note ActivateJokerNote(int gridX);  // Z once it has sounded
    static int GetJokerNoteGridY(Note note);

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    struct Slot {
        SequencerTrackNoteController notes;
        SequencerTrackAudioController player;
        PuzzleTrackProgress progress;

        void Play();
        void Stop(float fadeOutDuration = 0);
    };
    struct Joker {
        Note note = Note::Z;
        bool hasSounded = false;
    };
    static constexpr int MaxTrackCount = 10;

    void SetUpPlayer(int index, std::string_view instrument, int gridSlotCountX);
    Slot* AddBackgroundSlot(std::string_view instrument);  // none when all are taken
    int LeadIn() const;
    void SetPlaying(bool isPlaying);

    std::array<Slot, MaxTrackCount> m_Slots;
    Ref<BeatAnimationController> m_MyBeatAnimation;
    std::map<int, Joker> m_Jokers;  // by column of the answer
    int m_CurrentBackgroundTrackIndex = 1;
    int m_BackgroundGridSlotCountX = 0;  // without the lead-in
    bool m_IsGridShiftedTracks = false;  // all tracks begin a beat late, while the bird takes off
    bool m_IsPlaying = false;
};
