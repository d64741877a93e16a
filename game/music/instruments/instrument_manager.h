#pragma once

#include <span>

#include "engine/objects/component.h"
#include "game/music/theory/note.h"
#include "game/types/core_types.h"
#include "game/types/music_types.h"

enum class EInstrumentType;

class Button;
class Curve;
class Instrument;
class InstrumentItem;
class NotePlay;
struct ScheduledNote;

// The door to all instruments. `instrumentName` is the name of a file of content/instruments; with one that isn't loaded nothing
// plays, and questions get Z, -1, 0 or false. Lengths are grid steps, and `instrumentId` is the id of a track player. Every scene
// switch disables all instruments: a screen enables those that it plays.
class InstrumentManager : public SingletonComponent<InstrumentManager> {
public:
    static constexpr int Beat = 4;  // grid steps

    Note jokerPianoNote = Note::E1;
    std::vector<EInstrumentType> freeInstruments;

    // ---- Loading; AddressableInstruments does all of it
    void Clear();
    void AddInstrumentObject(Object& itemObject);
    Routine OnLoadInstruments();  // in batches, each a step of the splash's bar
    bool Initialized() const { return m_Initialized; }
    Instrument* GetInstrument(std::string_view instrumentName) const;
    bool IsAvailable(std::string_view instrumentName) const { return GetInstrument(instrumentName); }

    // ---- What the instruments' files say; known before they are loaded
    static std::string GetInstrumentId(EInstrumentType instrumentType);         // empty for Max
    static EInstrumentType GetInstrumentType(std::string_view instrumentName);  // Max for one that the code doesn't name
    static EInstrumentCategory GetInstrumentCategory(std::string_view instrumentName);
    static bool IsDrumInstrument(std::string_view instrumentName);
    static bool IsEnableSequencerChords(std::string_view instrumentName);
    static ENpcInstrument GetNpcInstrumentType(EInstrumentType instrumentType);
    static ENpcInstrument GetNpcInstrumentType(std::string_view instrumentName);
    static Note GetPuzzleDefaultNote(std::string_view instrumentName);
    // Rock wins as soon as it is there; else the world of the most, and of equals the later one.
    static EWorldType GetWorldTypeFromInstruments(std::span<const std::string> instrumentNames);
    static EWorldType GetWorldTypeFromInstruments(std::string_view instrumentName);
    // Below 0 where the first comes first.
    static int SortInstrumentByName(EInstrumentType first, EInstrumentType second);
    static int SortInstrumentByCategory(EInstrumentType first, EInstrumentType second);

    // ---- Rows and octaves; see InstrumentRows
    void OnScaleChange();
    void OnScaleChange(std::string_view instrumentName);
    int MaxGridSlotsCountY() const { return m_MaxGridSlotsCountY; }  // the rows of the largest
    int GetNoteCount(std::string_view instrumentName) const;
    Note GetNote(std::string_view instrumentName, int gridY) const;
    int GetNoteGridY(std::string_view instrumentName, Note note) const;
    int GetTransposedNoteGridY(std::string_view instrumentName, Note note) const;
    Color GetNoteColor(std::string_view instrumentName, int gridY) const;
    bool IsSupportedNote(std::string_view instrumentName, Note note) const;
    Note GetOctaveFixedNote(std::string_view instrumentName, Note playNote) const;
    int CalculatePuzzleOctaveLift(std::string_view instrumentName, Note playNote, int currentOctaveLift) const;
    Note FindInstrumentDefaultOctaveNote(std::string_view instrumentName, bool isScaleSpecific) const;

    // ---- Playing at once. The answer is the voice, or none.
    NotePlay* PlayNote(std::string_view instrumentName, Note note, int noteLength = Beat, float volume = 1, float pitch = 1);
    NotePlay* PlayNote(std::string_view instrumentName, int gridY, int noteLength, float volume = 1, float pitch = 1,
                       bool isCheckNoteCut = true);
    void PlayUnstable(std::string_view instrumentName, Note note, int noteLength, float volume);
    void PlayMultiple(std::string_view instrumentName, std::span<const Note> notes, int noteLength = Beat, float volume = 1,
                      float pitch = 1);
    void PlayMultiple(std::string_view instrumentName, const NoteGroup& noteGroup, int noteLength, float volume, float pitch = 1);
    void PlayPianoJokerNote(float volumeMultiplier = 1);

    // ---- Playing in time
    int GetNextInstrumentId() { return ++m_LastInstrumentId; }  // each track player takes one when it starts
    void ResetInstrumentId() { m_LastInstrumentId = 0; }
    void ScheduleNote(std::string_view instrumentName, const ScheduledNote& note);
    bool IsScheduled(std::string_view instrumentName) const;  // any of its notes waits or sounds
    // Cancels the notes that wait; with true, except the column that sounds next.
    void DisableScheduled(std::string_view instrumentName, bool isPlayCurrentScheduled = false);
    void DisableScheduledFrom(std::string_view instrumentName, int instrumentId, double time);  // of one track player

    // ---- Ending. No fade is shorter than the Tuner's audioFadeDurationMin.
    void FadeOutNotes(std::string_view instrumentName, float duration = 0, const Curve* fadeCurve = nullptr);
    void FadeOutVirtualInstrumentNote(std::string_view instrumentName, Note note, float duration);
    void FadeOutVirtualInstrumentNotes(std::string_view instrumentName, float duration);
    void FadeOutAllInstruments(float duration = 0);
    void FadeOutJokerNotes();
    void StopInstrument(std::string_view instrumentName);

    // ---- Switches and volumes
    void EnableAudioSources(std::string_view instrumentName, bool enable);
    void EnableAllAudioSources(bool enable);
    void SetAllMuted(bool isMuted);  // until the next scene has loaded
    void SetMasterVolume(std::string_view instrumentName, int instrumentId, float volume);
    void SoundFadeOut(std::string_view instrumentName, float duration);
    void SetPuzzleVolumes();  // every mixer group to its resting volume
    void SetSequencerVolumes();

    void OnSceneStartLoading(ESceneType sceneType);
    void OnSceneFinishedLoading();

    // ---- Ownership
    bool ReceiveAllInstruments();  // true when one was new
    // True where it is loaded or could be fetched; else a pop-up tells why not.
    bool VerifyInstrumentItemAccess(InstrumentItem& instrumentItem, Button* itemButton);

protected:
    void OnCreate() override;

private:
    void AddInstrumentScript(Instrument& instrument);
    void SetMaxGridSlotsCountY();

    std::vector<Ref<Instrument>> m_Instruments, m_Waiting;
    int m_MaxGridSlotsCountY = 0, m_LastInstrumentId = 0;
    bool m_Initialized = false;
};
