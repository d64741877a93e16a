#pragma once

#include "engine/objects/component.h"
#include "engine/sound/audio.h"
#include "game/music/theory/note.h"

class AudioFadeOut;
class AudioSample;
class AudioSource;
class Curve;
class Instrument;

// A note as a voice gets it.
struct Tone {
    Note note = Note::Z;  // that is heard, which need not be the sample's
    int noteLength = 0;   // grid steps
    float volume = 1, pitch = 1;
};

// A note of a grid that waits for its time.
struct ScheduledNote {
    int gridX = 0, gridY = 0;
    double time = 0;  // on the audio clock
    int noteLength = 0;
    float volume = 1;
    int instrumentId = 0;                   // its owner: the track player that schedules it
    Object* playEffectTransform = nullptr;  // where it shows its effect as it begins
};

// One voice of one sample of an instrument. Its start and the end of its note go by the audio clock, so a late frame
// makes no note longer. It has frame work only while it loops.
class NotePlay : public Component {
public:
    // Set by an on-screen keyboard on the voice that a key got: no other note cuts it. Every start clears the mark.
    bool isVirtualInstrumentNote = false;
    Note virtualInstrumentNote = Note::Z;

    NotePlay() { SetOn(false); }  // until it waits for the end of a loop
    void Init(Instrument& instrument, Note sampleNote, const Asset<AudioSample>& sample, int noteArraySubIndex);

    // At once. It doesn't loop, and keeps the owner and the column of its last scheduled note.
    void PlayNote(const Tone& tone, bool isCheckNoteCut = true);
    void ScheduleNote(const Tone& tone, const ScheduledNote& note);

    // A note that waits for its start is left alone by FadeOut, and faded too by FadeOutAudio.
    void FadeOut(float duration, const Curve* fadeCurve = nullptr);
    void FadeOutAudio(float duration, const Curve* fadeCurve = nullptr);
    void DisableScheduled();
    void StopAudio();

    void UpdateMasterVolume(float volume);
    void UpdateVolumeByNoteCount(int noteCount);  // of the chord to which it belongs

    Note SampleNote() const { return m_MyNote; }
    int NoteArraySubIndex() const { return m_NoteArraySubIndex; }
    int InstrumentId() const { return m_InstrumentId; }  // its owner: the track player that scheduled it last
    int GridX() const { return m_GridX; }
    double ScheduleTime() const { return m_CurrentScheduleTime; }
    bool CompareScheduleTime(double scheduleTime) const;  // it waits for that moment, or sounds since then

    bool IsPlaying() const;  // sounding or queued
    bool IsScheduled() const { return m_IsScheduled; }
    bool IsFadingOut() const;
    bool IsCutFadeOut() const;
    bool IsHeldByKey() const { return isVirtualInstrumentNote && IsPlaying() && !IsFadingOut(); }
    double PlaybackTime() const;  // seconds into the sample

protected:
    void OnFrame() override;

private:
    void Prepare(const Tone& tone);
    void OnScheduledStart(double startTime);
    void FadeOutAtNoteEnd(double startTime);
    void QueueLoop();
    void ApplyVolume();
    double GetPitchedTime(double normalTime) const;

    Ref<Instrument> m_Instrument;
    Note m_MyNote = Note::Z;
    int m_NoteArraySubIndex = 0;
    std::vector<AudioSource*> m_Sources;  // on its own object; two that take turns where the instrument loops
    AudioFadeOut* m_AudioFadeOut = nullptr;

    Tone m_Tone;
    float m_ChordVolume = 1;
    int m_InstrumentId = 0, m_GridX = 0;
    double m_CurrentScheduleTime = -1, m_NextLoopScheduleTime = 0;
    bool m_IsScheduled = false;
    int m_NextSource = 0;  // the one that gets the loop's next round
    AudioTimer m_Timer;    // for its start, and then for its end
    Ref<Object> m_PlayEffectTransform;
};
