/*
 * Plays the notes of one instrument through pools of reusable voices, one pool for each sampled
 * note whose sample was found. Init builds the pools and must run before EnableAudioSources, which
 * loads data only for pools that exist. Notes to play or schedule go through TakeVoice, which
 * finds the pool, sets the pitch, picks a voice and puts it at the end of m_Busy. Cutting, fading
 * and stopping then work on m_Busy alone, whose order by time of taking also decides which voice
 * is reused when none is idle.
 */
#include "game/music/instruments/instrument.h"

#include "engine/sound/audio_sample.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/theory/note_manager.h"

COMPONENT(Instrument, Component)

namespace {
constexpr float MostUnstable = 0.03f;  // of the pitch

// Seconds for which a note is safe from cuts, so that the notes of a chord may be tapped one after the other.
float MinimumPlayingTime() {
    // The sequencer has its own margin. Outside it, only a puzzle with note tapping has one, and
    // elsewhere notes can be cut at once.
    if (SceneLauncher::IsSequencer()) return Tuner::Instance()->sequencerChordTimeMargin;
    const bool isTapping = SceneLauncher::IsPuzzle() && GameController::Instance()->isPuzzleNoteTapEnabled;
    return isTapping ? Tuner::Instance()->noteMultiTapTimeMargin : 0;
}
}  // namespace

void Instrument::OnLateFrame() {
    // EnableAudioSources(false) only clears a flag, and the release happens here. The voices are
    // stopped first so that none still plays from a sample whose data is let go. Enabling again
    // before this point keeps the samples.
    if (m_HoldsSamples && !m_IsAudioEnabled) {
        StopAudio();
        for (const Pool& pool : m_Pools) pool.sample->ReleaseData();
        m_HoldsSamples = false;
    }
    // The component switches itself off when the volume has nothing left to update, so whoever
    // needs another late frame must switch it on.
    SetOn(m_Volume.Update());
}

Instrument& Instrument::Create(const InstrumentData& data, Object* parent) {
    Instrument& instrument = Object::Create(data.instrumentID, parent).AddComponent<Instrument>();
    // Only the address is kept, so the data must outlive the instrument.
    instrument.m_Data = &data;
    instrument.m_Rows = InstrumentRows(data);
    instrument.m_Volume = InstrumentVolume(data);
    return instrument;
}

void Instrument::Init() {
    if (std::exchange(m_IsInitialized, true)) return;
    // A positive count in the data goes before the tuner's. At least one voice is needed, because
    // TakeVoice indexes into the list without checking that it has any.
    const int voices = std::max(1, m_Data->voices > 0 ? m_Data->voices : Tuner::Instance()->maxAudioSourcesPerNote);
    for (const Note note : m_Data->SampledNotes()) {
        // A note without a sample gets no pool, and notes that lead to it stay silent.
        if (auto sample = Asset<AudioSample>::Load(m_Data->SampleName(note))) {
            // The voices start as null pointers and are made by TakeVoice when first needed.
            m_Pools.push_back({note, std::move(sample), std::vector<NotePlay*>(voices)});
        }
    }
}

void Instrument::EnableAudioSources(bool enable) {
    m_IsAudioEnabled = enable;
    // Switched on so that OnLateFrame runs and can release the samples.
    if (!enable) return SetOn(true);
    for (const Pool& pool : m_Pools) pool.sample->LoadData();
    m_HoldsSamples = true;
}

NotePlay* Instrument::PlayNote(Tone tone, bool isCheckNoteCut) {
    // Lifted before the voice is taken, since the pool and the pitch depend on the final note.
    tone = Lifted(tone);
    NotePlay* voice = TakeVoice(tone);
    if (voice) voice->PlayNote(tone, isCheckNoteCut);
    return voice;
}

void Instrument::PlayUnstable(Note note, int noteLength, float volume) {
    Tone tone = Lifted({note, noteLength, volume});
    if (NotePlay* voice = TakeVoice(tone)) {
        // Added after TakeVoice, which for an instrument with root notes overwrites the pitch.
        tone.pitch += Random::Float(-MostUnstable, MostUnstable);
        voice->PlayNote(tone);
    }
}

void Instrument::PlayMultiple(std::span<const Note> notes, int noteLength, float volume, float pitch) {
    // A lone Z returns before the cut, so what is sounding rings on.
    if (m_IsMuted || (notes.size() == 1 && notes[0] == Note::Z)) return;
    // One cut before the whole chord; the notes are then played with the check off so that they do
    // not cut each other. With no caller, only an instrument with forced cuts reacts.
    CutActiveNotes(nullptr);
    for (const Note note : notes) PlayNote({note, noteLength, volume * ChordVolume(int(notes.size())), pitch}, false);
}

void Instrument::ScheduleNote(const ScheduledNote& note) {
    Tone tone{m_Rows.GetNote(note.gridY), note.noteLength, note.volume};
    if (NotePlay* voice = TakeVoice(tone)) {
        voice->ScheduleNote(tone, note);
        // Comes after scheduling, so that the new voice is counted among the notes of its chord.
        UpdateScheduledNoteVolume(note.time, note.instrumentId);
    }
}

bool Instrument::IsScheduled() const { return std::ranges::any_of(m_Busy, &NotePlay::IsPlaying); }

void Instrument::CutActiveNotes(const NotePlay* caller, bool isScheduleNote) {
    const bool isForced = m_Data->enableForcedNoteCut;
    if (!isForced && !(m_Data->enableRowNoteCut && caller)) return;
    // A forced cut ends other notes of the track whatever their pitch, and spares the caller's
    // column only for scheduled notes. A row cut ends only notes of the same sample from other
    // columns: a caller in column 5 ends that sample from column 3, but not one in column 5 or
    // another sample in column 3.
    const bool sparesColumn = isScheduleNote || !isForced;
    const auto isSparedByCaller = [&](const NotePlay& voice) {
        return &voice == caller || voice.InstrumentId() != caller->InstrumentId() ||
               (sparesColumn && voice.GridX() == caller->GridX()) || (!isForced && voice.SampleNote() != caller->SampleNote());
    };
    const float minimumTime = MinimumPlayingTime();
    for (NotePlay* voice : m_Busy) {
        if (voice->isVirtualInstrumentNote || voice->IsScheduled() || (caller && isSparedByCaller(*voice))) continue;
        // A voice already fading from a cut is left alone, so the fade does not begin again.
        if (voice->PlaybackTime() < minimumTime || voice->IsCutFadeOut()) continue;
        voice->FadeOut(Tuner::Instance()->instrumentNoteCutFadeOutDuration);
    }
}

void Instrument::FadeOutNotes(float duration, const Curve* fadeCurve) {
    for (NotePlay* voice : m_Busy) voice->FadeOutAudio(duration, fadeCurve);
}

// By the key alone: in a lifted puzzle its voice belongs to the sample of another octave.
void Instrument::FadeOutVirtualInstrumentNote(Note note, float duration) {
    for (NotePlay* voice : m_Busy) {
        if (voice->IsHeldByKey() && voice->virtualInstrumentNote == note) return voice->FadeOutAudio(duration);
    }
}

void Instrument::FadeOutVirtualInstrumentNotes(float duration) {
    for (NotePlay* voice : m_Busy) {
        if (voice->IsHeldByKey()) voice->FadeOutAudio(duration);
    }
}

void Instrument::DisableScheduled(bool isPlayCurrentScheduled) {
    // By time, not by the lowest column: near the end of a loop, column 0 of the next round waits too.
    const NotePlay* next = nullptr;
    for (const NotePlay* voice : m_Busy) {
        if (isPlayCurrentScheduled && voice->IsScheduled() && (!next || voice->ScheduleTime() < next->ScheduleTime()))
            next = voice;
    }
    for (NotePlay* voice : m_Busy) {
        // Keeps the whole column of the next voice so that a chord stays complete. With two voices
        // waiting in column 4 for time 2.0 and one in column 0 for 2.5, both in column 4 stay.
        // Without isPlayCurrentScheduled, next is null and all are disabled.
        if (!next || voice->GridX() != next->GridX()) voice->DisableScheduled();
    }
}

void Instrument::DisableScheduledFrom(int instrumentId, double time) {
    for (NotePlay* voice : m_Busy) {
        // Also one that the fade of another track has reached before its start.
        const bool waits = voice->IsScheduled() || voice->ScheduleTime() > Audio::Time();
        if (waits && voice->InstrumentId() == instrumentId && voice->ScheduleTime() >= time) voice->StopAudio();
    }
}

void Instrument::StopAudio() {
    for (NotePlay* voice : m_Busy) voice->StopAudio();
}

void Instrument::StopAudio(int instrumentId) {
    for (NotePlay* voice : m_Busy) {
        if (voice->InstrumentId() == instrumentId) voice->StopAudio();
    }
}

void Instrument::SetMasterVolume(int instrumentId, float volume) {
    for (NotePlay* voice : m_Busy) {
        if (voice->InstrumentId() == instrumentId) voice->UpdateMasterVolume(volume);
    }
}

void Instrument::SoundFadeOut(float duration) {
    m_Volume.SoundFadeOut(duration);
    // The fade advances in OnLateFrame, which may have switched the component off.
    SetOn(true);
}

Note Instrument::FindRootNote(Note note) const {
    // Looks upward through the whole interval before looking down, so a root 3 steps above wins
    // over one 1 step below if rootInterval is at least 3. Without a root in reach the note stands
    // for itself.
    for (const int direction : {1, -1}) {
        for (int distance = 0; distance <= m_Data->rootInterval; ++distance) {
            if (std::ranges::count(m_Data->rootNotes, note + direction * distance)) return note + direction * distance;
        }
    }
    return note;
}

// Only two and three notes are softened; any other count keeps the full volume.
float Instrument::ChordVolume(int noteCount) {
    if (noteCount == 2) return Tuner::Instance()->instrumentIntervalVolume;
    return noteCount == 3 ? Tuner::Instance()->instrumentChordVolume : 1;
}

Instrument::Pool* Instrument::FindPool(Note note) {
    const auto pool = std::ranges::find(m_Pools, FindRootNote(note), &Pool::note);
    return pool == m_Pools.end() ? nullptr : &*pool;
}

// Also gives the tone the pitch that its sample needs. None where nothing is to be played.
NotePlay* Instrument::TakeVoice(Tone& tone) {
    Pool* pool = tone.note == Note::Z || m_IsMuted || !m_IsAudioEnabled ? nullptr : FindPool(tone.note);
    if (!pool) return nullptr;
    // Replaces whatever pitch the caller gave, which therefore counts only for instruments without
    // root notes.
    if (!m_Data->rootNotes.empty()) tone.pitch = NoteManager::Instance()->GetPitchShift(pool->note, tone.note);

    pool->turn = NextTurn(*pool);
    // A reference to the slot, so that a voice made below stays in the pool.
    NotePlay*& voice = pool->voices[pool->turn];
    if (!voice) {
        NotePlay& made = Object::Create("Voice", &Owner()).AddComponent<NotePlay>();
        made.Init(*this, pool->note, pool->sample, int(pool->turn));
        voice = &made;  // only a whole one
    }
    // Drops voices that have finished, and also the chosen one, so that it moves to the end. This
    // keeps m_Busy free of duplicates and in the order of taking, on which NextTurn relies.
    std::erase_if(m_Busy, [&](const NotePlay* busy) { return busy == voice || !(busy->IsScheduled() || busy->IsPlaying()); });
    m_Busy.push_back(voice);
    return voice;
}

// The next voice that is idle, else the one that was taken longest ago. Changes of tempo and edits have notes queued anew,
// so the plain next one may be waiting for its start while others only ring out.
size_t Instrument::NextTurn(const Pool& pool) const {
    // Begins after the last turn and ends with it: with 4 voices and turn 2 it tries 3, 0, 1, 2.
    // An empty slot counts as idle.
    for (size_t step = 1; step <= pool.voices.size(); ++step) {
        const size_t turn = (pool.turn + step) % pool.voices.size();
        if (!pool.voices[turn] || !pool.voices[turn]->IsPlaying()) return turn;
    }
    // m_Busy runs from the longest taken to the newest, so the first voice of this sample is the
    // oldest.
    const auto oldest = std::ranges::find(m_Busy, pool.note, &NotePlay::SampleNote);
    return oldest == m_Busy.end() ? pool.turn : (*oldest)->NoteArraySubIndex();
}

Tone Instrument::Lifted(Tone tone) const {
    const bool isJoker = Data().instrumentCategory == EInstrumentCategory::Special;  // it has only one octave
    // Applies only while a map level is selected. ScheduleNote does not pass through here, as it
    // takes its note from the row.
    if (GameController::Instance()->isMapLevelSelected && !isJoker) tone.note = m_Rows.GetOctaveFixedNote(tone.note);
    return tone;
}

// The notes that one track player starts together are softer, each, than a single one.
void Instrument::UpdateScheduledNoteVolume(double scheduleTime, int instrumentId) {
    const auto isOfChord = [&](const NotePlay* voice) {
        return voice->InstrumentId() == instrumentId && voice->CompareScheduleTime(scheduleTime);
    };
    const int noteCount = int(std::ranges::count_if(m_Busy, isOfChord));
    if (noteCount < 2) return;
    for (NotePlay* voice : m_Busy) {
        // Every voice of the chord is updated, not just the new one: when a third note joins, the
        // two that were set for a pair are set again for three.
        if (isOfChord(voice)) voice->UpdateVolumeByNoteCount(noteCount);
    }
}
