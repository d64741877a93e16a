/*
 * Plays one note at a time on one or two audio sources. PlayNote starts at once and ScheduleNote
 * at a moment on the audio clock, and both first go through Prepare, which ends the previous note.
 * One timer serves twice: it waits for a scheduled start, and OnScheduledStart then sets it again
 * for the note's end, where FadeOut takes over. For a scheduled note of a looping instrument,
 * OnFrame keeps queueing rounds on two sources in turn. Init must come before all of this, as it
 * creates the sources.
 */
#include "game/music/instruments/note_play.h"

#include "engine/sound/audio_source.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/audio_fade_out.h"
#include "game/music/instruments/instrument.h"
#include "game/music/instruments/note_echoes.h"
#include "game/music/song/sequencer_manager.h"

COMPONENT(NotePlay, Component)

namespace {
constexpr double LoopStartPoint = 0.5157;  // seconds into every looping sample; tools/instruments makes them so
constexpr double SameMoment = 1e-4;        // seconds: two rows reach one column by different sums
constexpr float LastBreath = 0.3f;         // seconds over which a looping sample fades that is played only once
}  // namespace

// Each source that has played its round is queued for the one after the next.
void NotePlay::OnFrame() {
    // The first source being off means that the voice has been silenced, so no more rounds are
    // queued and the frame work ends.
    if (!m_Sources[0]->IsOn()) return SetOn(false);
    if (!m_Sources.at(m_NextSource)->IsPlaying()) QueueLoop();
}

void NotePlay::Init(Instrument& instrument, Note sampleNote, const Asset<AudioSample>& sample, int noteArraySubIndex) {
    m_Instrument = &instrument;
    m_MyNote = sampleNote;
    m_NoteArraySubIndex = noteArraySubIndex;
    // Looping needs two sources, so that the next round can be queued while the current one still
    // sounds.
    m_Sources.resize(instrument.Data().isLooping ? 2 : 1);
    for (AudioSource*& source : m_Sources) {
        source = &Owner().AddComponent<AudioSource>();
        source->SetSample(sample);
        source->SetGroup(instrument.Data().mixerGroup);
    }
    m_AudioFadeOut = &Owner().AddComponent<AudioFadeOut>();
    m_AudioFadeOut->Init(m_Sources);
}

void NotePlay::PlayNote(const Tone& tone, bool isCheckNoteCut) {
    Prepare(tone);
    if (isCheckNoteCut) m_Instrument->CutActiveNotes(this, false);
    m_Sources[0]->PlayAt(Audio::Time(), {m_Instrument->Data().instrumentID, ToInt(tone.note), tone.noteLength});
    FadeOutAtNoteEnd(Audio::Time());
    NoteEchoes::UpdatePlayerProfile();
}

void NotePlay::ScheduleNote(const Tone& tone, const ScheduledNote& note) {
    Prepare(tone);
    m_CurrentScheduleTime = note.time;
    m_GridX = note.gridX;
    m_InstrumentId = note.instrumentId;
    m_PlayEffectTransform = note.playEffectTransform;
    // Set after Prepare, whose StopAudio clears this flag and the effect's target.
    m_IsScheduled = true;
    m_Sources[0]->PlayAt(note.time, {m_Instrument->Data().instrumentID, ToInt(tone.note), tone.noteLength, note.instrumentId});
    // A note whose time has passed begins now, and its loop and its end must count from there.
    const double startTime = std::max(note.time, Audio::Time());
    // Cutting other notes and showing the effect wait for the start, so that nothing happens ahead
    // of the sound.
    m_Timer = AtAudioTime(*this, startTime, [this, startTime] { OnScheduledStart(startTime); });

    if (m_Instrument->Data().isLooping) {
        // The first round plays the whole sample from its beginning, on source 0. The second is
        // queued right away on source 1, to start where the first ends.
        m_NextLoopScheduleTime = startTime + GetPitchedTime(m_Sources[0]->SampleLength());
        m_NextSource = 1;
        QueueLoop();
        SetOn(true);
    }
    NoteEchoes::UpdatePlayerProfile();
}

void NotePlay::FadeOut(float duration, const Curve* fadeCurve) {
    if (m_IsScheduled || !IsPlaying() || m_AudioFadeOut->IsFastFadeOut()) return;
    // The timer would otherwise start a second fade at the note's regular end.
    m_Timer.Cancel();
    m_AudioFadeOut->FadeOut(duration, fadeCurve);
}

void NotePlay::FadeOutAudio(float duration, const Curve* fadeCurve) {
    // The flag must be cleared first, because FadeOut ignores a scheduled note. The timer is
    // cancelled so that the start no longer fires.
    if (std::exchange(m_IsScheduled, false)) m_Timer.Cancel();
    FadeOut(duration, fadeCurve);
}

void NotePlay::DisableScheduled() {
    if (m_IsScheduled) StopAudio();
}

void NotePlay::StopAudio() {
    m_Timer.Cancel();
    for (AudioSource* source : m_Sources) source->SetOn(false);
    m_AudioFadeOut->Reset();
    SetOn(false);
    m_IsScheduled = false;
    m_PlayEffectTransform = nullptr;
}

void NotePlay::UpdateMasterVolume(float volume) {
    m_Tone.volume = volume;
    ApplyVolume();
}

void NotePlay::UpdateVolumeByNoteCount(int noteCount) {
    m_ChordVolume = Instrument::ChordVolume(noteCount);
    ApplyVolume();
}

bool NotePlay::CompareScheduleTime(double scheduleTime) const {
    // StopAudio leaves the schedule time in place, so IsPlaying is needed to rule out a note that
    // is already over.
    return std::abs(scheduleTime - m_CurrentScheduleTime) < SameMoment && IsPlaying();
}

bool NotePlay::IsPlaying() const { return std::ranges::any_of(m_Sources, &AudioSource::IsPlaying); }

bool NotePlay::IsFadingOut() const { return m_AudioFadeOut->IsActive(); }

bool NotePlay::IsCutFadeOut() const {
    // A cut is recognised by its duration alone, so another fade of exactly that length counts as
    // one too.
    return IsFadingOut() && m_AudioFadeOut->FadeDuration() == Tuner::Instance()->instrumentNoteCutFadeOutDuration;
}

double NotePlay::PlaybackTime() const {
    const auto playing = std::ranges::find_if(m_Sources, &AudioSource::IsPlaying);
    return (playing == m_Sources.end() ? m_Sources[0] : *playing)->Position();
}

// Whatever it was doing ends here.
void NotePlay::Prepare(const Tone& tone) {
    StopAudio();
    isVirtualInstrumentNote = false;
    m_Tone = tone;
    m_ChordVolume = 1;
    // Stands for no scheduled time. ScheduleNote overwrites it and PlayNote leaves it.
    m_CurrentScheduleTime = -1;
    for (AudioSource* source : m_Sources) {
        source->SetOn(true);
        source->SetPitch(tone.pitch);
    }
    ApplyVolume();
}

void NotePlay::OnScheduledStart(double startTime) {
    // Cleared before the end is timed, since FadeOut would ignore a note still marked as
    // scheduled.
    m_IsScheduled = false;
    m_Instrument->CutActiveNotes(this, true);
    FadeOutAtNoteEnd(startTime);
    NoteEchoes::ShowNotePlayEffect(m_PlayEffectTransform.Get());
}

void NotePlay::FadeOutAtNoteEnd(double startTime) {
    const InstrumentData& data = m_Instrument->Data();
    // Infinity means that the note has no end of its own, and the last line then sets no timer.
    double seconds = INFINITY;
    float duration = 0;
    if (data.enableNoteLengthFadeOut) {
        const SequencerManager& song = *SequencerManager::Instance();
        seconds = song.GetGridSlotDuration() * float(m_Tone.noteLength);
        // The fade grows with the note: 4 steps where gridNoteLengthSteps is 2 take twice
        // noteLengthFadeOutDuration.
        duration = data.noteLengthFadeOutDuration * float(m_Tone.noteLength) / float(song.gridNoteLengthSteps);
    }
    // A looping sample ends at full level, which would sound like a pulled plug.
    const double sampleEnd = GetPitchedTime(m_Sources[0]->SampleLength());
    // The voice is off here when PlayNote started it, as Prepare switched it off, so the sample
    // won't be looped. If it ends at 2 s and the note has no end, the fade starts at 1.7 s and
    // lasts 0.3 s. A note ending at 1.5 s with a fade of 1 s keeps its start and fades in 0.5 s.
    if (data.isLooping && !IsOn() && seconds + duration > sampleEnd) {
        seconds = std::min(seconds, sampleEnd - LastBreath);
        duration = float(sampleEnd - seconds);
    }
    if (std::isfinite(seconds)) m_Timer = AtAudioTime(*this, startTime + seconds, [this, duration] { FadeOut(duration); });
}

void NotePlay::QueueLoop() {
    AudioSource& source = *m_Sources[m_NextSource];
    m_NextLoopScheduleTime = std::max(m_NextLoopScheduleTime, Audio::Time());  // after a stall of more than a round
    // Later rounds skip the opening of the sample, which is heard in the first round only.
    source.SetPosition(LoopStartPoint);
    source.PlayAt(m_NextLoopScheduleTime);
    // A round lasts what remains after the loop point, at the note's pitch: a sample of 2.5157 s
    // at pitch 2 gives 2 / 2 = 1 s.
    m_NextLoopScheduleTime += GetPitchedTime(source.SampleLength() - LoopStartPoint);
    m_NextSource = 1 - m_NextSource;
}

// The level goes through the fade component and not straight to the sources, so a change of volume
// and a running fade are handled in one place.
void NotePlay::ApplyVolume() { m_AudioFadeOut->UpdateMasterVolume(m_Tone.volume * m_ChordVolume); }

double NotePlay::GetPitchedTime(double normalTime) const { return normalTime / std::abs(m_Tone.pitch); }
