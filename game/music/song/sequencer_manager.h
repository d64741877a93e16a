#pragma once

#include "engine/objects/component.h"
#include "game/music/song/sequencer_grid.h"
#include "game/music/song/song_source.h"

// Holds the one song that is loaded: the composer edits it, and whoever plays tracks takes tempo and grid from it.
// It is a copy, so editing changes no stored song. It stays across scenes, until the next is loaded.
class SequencerManager : public SingletonComponent<SequencerManager>, public SequencerGrid, public SongSource {
public:
    int maxSongLength = 16;                                                         // bars
    std::vector<int> settingsOptionSongLength;                                      // the lengths that the composer offers
    std::vector<std::string> defaultInstrumentsTrack_1, defaultInstrumentsTrack_2;  // of a new song: the first that is owned
    int defaultTrackCount = 2;
    float defaultTrackVolume = 0.75f;
    float noteScheduleCheckOffset = 0.5f;  // seconds by which notes are queued ahead: no shorter stall is heard

    // Major or Minor while the composer marks that scale's rows in a chromatic song; it is then shown as being in that scale.
    ::ScaleType markedScale = ::ScaleType::Chromatic;

    // ---- Settings. Without a song they read as 120 beats a minute in C major, and the length can't be set.
    const SequencerMainData* MainData() const { return m_HasMainData ? &m_MainData : nullptr; }
    ::ScaleType ScaleType() const { return m_MainData.scaleType; }
    Note ScaleKey() const { return m_MainData.scaleKey; }
    float Tempo() const { return m_MainData.tempo; }
    bool Metronome() const { return m_MainData.metronome; }
    ETimeSignature TimeSignature() const { return m_MainData.timeSignature; }
    int ActiveTracks() const { return m_MainData.activeTracks; }
    int SongLength() const { return m_MainData.songLengthBars; }

    void SetSongScale(::ScaleType scaleType, Note scaleKey) { m_MainData.SetScale(scaleType, scaleKey); }  // moves no note
    void ActivateSongScaleKey() const;                                                                     // as the current scale
    void ActivateSongScale() const;  // the same at once, with the scales whose rows the editor can mark
    void SetTempo(float tempo);
    void SetMetronome(bool isOn) { m_MainData.metronome = isOn; }
    void SetTimeSignature(ETimeSignature timeSignature) { m_MainData.timeSignature = timeSignature; }
    void SetSongLength(int songLengthBars);
    void UpdateSongLength(int songLengthBars);  // only the grid's width
    void UpdateMainData();                      // the width follows length and time signature again
    void SaveMainData(int songLengthBars, int activeTracks, float tempo, bool metronome,
                      ETimeSignature timeSignature);  // C major
    void CreateDefaultMainData(int tracksCount);

    // ---- Time, in seconds
    int GetGridCountPerBar() const { return GetBarGridSlots(TimeSignature()); }
    int EmptyBarGridCountX() const { return GetGridCountPerBar(); }
    double StepDuration() const { return 60.0 / Tempo() / gridNoteLengthSteps; }  // exact enough for the audio clock
    float GetGridSlotDuration() const { return GetGridSlotDuration(Tempo()); }
    float GetGridSlotDuration(float tempo) const { return 1 / (tempo / 60) / Steps(); }

    // ---- Tracks. A pointer to one is good until that track is removed, saved or loaded anew.
    std::vector<SequencerTrackData*> Tracks() const;  // in the order of their slots
    SequencerTrackData* GetTrack(int trackNumber) const;
    SequencerTrackData& CreateTrack(std::string_view instrumentName);
    int GetFreeTrackNumber() const;
    void OverrideTrack(const SequencerTrackData& trackData);  // the one of its number, if there is one
    void RemoveTrack(int trackNumber);                        // the others close up
    void CountTracks();                                       // numbers them from 1, and makes all active
    void RemoveAllTracks();
    void Clean();  // the settings too
    std::vector<std::string> GetTrackInstrumentNames() const;
    static bool IsEmptyTrack(const SequencerTrackData& trackData);

    // ---- The notes follow a new scale or key, over a few physics steps in which no touch is taken.
    void TransposeTrackNotesToCurrentScale(::ScaleType targetScaleType, Note targetScaleKey);
    void TrackNotesTransposeAction(::ScaleType targetScaleType, Note targetScaleKey);  // one of those steps
    bool IsTransposingTracks() const { return m_LastTransposition.IsRunning(); }

    // ---- Loading. Those that answer change nothing where there is no such song.
    bool LoadFromData(const SequencerSong* song, EUnplayable unplayable = EUnplayable::Drop);
    bool LoadMySongDataWithId(std::string_view songId);
    bool LoadSharedSongDataWithId(std::string_view songId);
    bool LoadSongTemplateData(std::string_view templateName, ESongTemplateCategory templateCategory);
    bool LoadCustomSongPackDataWithId(int songId);
    // These always end with a song: a new one, if need be.
    void LoadCurrentSong();  // from the marked source, else the one that was edited last
    void LoadCollaborationSong();
    void LoadEmptySong();
    void CreateDefaultData();  // tracks and settings of a new song, under the old name
    // These leave no tracks where there is no such song.
    void LoadPracticeModeSong();
    void LoadCustomSongPack(int songId);
    void LoadMyOrSharedSongWithId(std::string_view songId);
    void ImportPracticeData(SequencerSong run);  // a pentatonic run is then transposed to the full scale

    // ---- For saving
    SequencerSong Song() const;
    SequencerSong SongToItsEnd() const;  // without the notes that a longer song would bring back

protected:
    void OnCreate() override;

private:
    using Slot = std::unique_ptr<SequencerTrackData>;
    static constexpr SequencerMainData NoMainData{.tempo = 120, .scale = NoteScale::MaxCount};

    Routine OnTransposeTrackNotesToCurrentScale(::ScaleType targetScaleType, Note targetScaleKey, RoutineHandle earlier);
    bool LoadMarkedSong();
    Slot* FindSlot(int trackNumber);  // its own, else the first that is empty

    SequencerMainData m_MainData = NoMainData;
    std::vector<Slot> m_TrackData = std::vector<Slot>(SongTrackSlots);
    RoutineHandle m_LastTransposition;
    bool m_HasMainData = false;
};
