#pragma once

#include <span>

#include "engine/objects/component.h"
#include "game/music/instruments/instrument_data.h"
#include "game/music/instruments/instrument_rows.h"
#include "game/music/instruments/instrument_volume.h"
#include "game/music/instruments/note_play.h"
#include "game/types/instrument_type.h"

// A playable instrument: its samples, and for each a pool of voices that are taken in turn; the oldest when all are busy.
// A voice is made when its turn first comes. Lengths are grid steps, and `instrumentId` is the id of a track player.
class Instrument : public Component {
public:
    static Instrument& Create(const InstrumentData& data, Object* parent = nullptr);  // on a new object; not set up yet
    void Init();                                                                      // finds its samples

    const InstrumentData& Data() const { return *m_Data; }
    InstrumentRows& Rows() { return m_Rows; }
    bool IsSupportedNote(Note note) const { return m_Data->HasNote(note); }

    // Only an enabled instrument plays, and holds its samples in memory. Off and on again in one frame cuts nothing.
    void EnableAudioSources(bool enable);
    void SetMuted(bool isMuted) { m_IsMuted = isMuted; }  // nothing new starts

    // ---- Playing. A note that is played from a root has the pitch that this needs, whatever is asked.
    NotePlay* PlayNote(Tone tone, bool isCheckNoteCut = true);   // none when nothing is played
    void PlayUnstable(Note note, int noteLength, float volume);  // out of tune by up to half a semitone
    void PlayMultiple(std::span<const Note> notes, int noteLength, float volume, float pitch);
    void ScheduleNote(const ScheduledNote& note);
    bool IsScheduled() const;  // any voice waits or sounds

    // ---- Ending
    void CutActiveNotes(const NotePlay* caller, bool isScheduleNote = true);
    void FadeOutNotes(float duration, const Curve* fadeCurve = nullptr);
    void FadeOutVirtualInstrumentNote(Note note, float duration);  // one voice of that key
    void FadeOutVirtualInstrumentNotes(float duration);
    void DisableScheduled(bool isPlayCurrentScheduled = false);  // true: the column that sounds next stays
    void DisableScheduledFrom(int instrumentId, double time);
    void StopAudio();
    void StopAudio(int instrumentId);

    // ---- Volume
    void SetMasterVolume(int instrumentId, float volume);  // of one track player's notes
    InstrumentVolume& Volume() { return m_Volume; }
    void SoundFadeOut(float duration);

    Note FindRootNote(Note note) const;  // the nearest above, else below, else the note itself
    static float ChordVolume(int noteCount);

protected:
    void OnLateFrame() override;

private:
    struct Pool {
        Note note;
        Asset<AudioSample> sample;
        std::vector<NotePlay*> voices;  // its own children
        size_t turn = 0;
    };

    Pool* FindPool(Note note);
    NotePlay* TakeVoice(Tone& tone);
    size_t NextTurn(const Pool& pool) const;
    Tone Lifted(Tone tone) const;
    void UpdateScheduledNoteVolume(double scheduleTime, int instrumentId);

    const InstrumentData* m_Data = &InstrumentData::Of(EInstrumentType::Max);
    InstrumentRows m_Rows{*m_Data};
    InstrumentVolume m_Volume{*m_Data};
    std::vector<Pool> m_Pools;
    std::vector<NotePlay*> m_Busy;  // all that may be waiting or sounding, in the order in which they were taken
    bool m_IsInitialized = false, m_IsAudioEnabled = false, m_HoldsSamples = false, m_IsMuted = false;
};
