/*
 * Turns a source's settings into playbacks: one for its sample and a list for the one-shots on
 * top. PlayAt and PlayOneShot ask MayStart first, then start a playback and write it to the sound
 * log. The setters store their value, and ApplySettings passes it on to what is under way and to a
 * log entry that has not begun. Disabling, resetting and destroying all go through Stop.
 */
#include "engine/sound/audio_source.h"

COMPONENT(AudioSource, Component, m_Sample, m_Volume, m_Pitch, m_IsLooping, m_Group, playsWhenEnabled, Play, Stop, Pause, Resume,
          SetVolume)
COMPONENT(AudioListener, Component)

namespace {
// No number must reach the mixer that is none: it would stay in the limiter for good.
double FiniteOrZero(double value) { return std::isfinite(value) ? value : 0; }
}  // namespace

AudioSource::~AudioSource() { Stop(); }

void AudioSource::OnEnable() {
    if (playsWhenEnabled) Play();
}

void AudioSource::OnDisable() { Stop(); }

void AudioSource::OnReset() { Stop(); }

void AudioSource::SetSample(Asset<AudioSample> sample) {
    // Setting the same sample again must not cut off what plays.
    if (sample == m_Sample) return;
    StopSample();
    m_Sample = std::move(sample);
}

double AudioSource::SampleLength() const { return m_Sample ? m_Sample->Length() : 0; }

void AudioSource::SetVolume(float volume) {
    // The comparison also fails for NaN, which so becomes 0.
    m_Volume = volume > 0 ? std::min(volume, 1.f) : 0;
    ApplySettings();
}

void AudioSource::SetPitch(float pitch) {
    m_Pitch = float(FiniteOrZero(pitch));
    ApplySettings();
}

void AudioSource::SetLooping(bool isLooping) {
    m_IsLooping = isLooping;
    ApplySettings();
}

void AudioSource::SetGroup(MixerGroup group) {
    m_Group = group;
    ApplySettings();
}

double AudioSource::Position() const { return m_Playback.IsUnderWay() ? m_Playback.Position() : m_StartPosition; }

void AudioSource::SetPosition(double seconds) {
    m_StartPosition = std::max(0.0, FiniteOrZero(seconds));
    if (m_Playback.IsUnderWay()) m_Playback.Seek(m_StartPosition);
}

void AudioSource::PlayAt(double audioTime, const SoundLabel& label) {
    if (!m_Sample || !MayStart()) return;
    // Read before StopSample ends the playback. A sound that still waits keeps its position when
    // it is given another time; otherwise the start is at m_StartPosition.
    const double position = m_Playback.IsWaiting() ? m_Playback.Position() : m_StartPosition;
    StopSample();
    m_StartPosition = 0;
    m_Playback.Start(m_Sample, FiniteOrZero(audioTime), position, Settings());
    m_LogEntry = SoundLog::Add(FiniteOrZero(audioTime), m_Sample->Name(), m_Pitch, m_Volume, label);
}

void AudioSource::PlayOneShot(const Asset<AudioSample>& sample, float volumeScale) {
    if (!sample || !MayStart()) return;
    // Without frame work nobody else clears ended one-shots away, so each new one does it and the
    // list stays short.
    std::erase_if(m_OneShots, [](const OneShot& shot) { return !shot.playback.IsUnderWay(); });
    // A negative scale, and one that is no finite number, counts as 0.
    OneShot& shot = m_OneShots.emplace_back(OneShot{{}, float(std::max(0.0, FiniteOrZero(volumeScale)))});
    const Playback::Settings settings = OneShotSettings(shot.volumeScale);
    shot.playback.Start(sample, Audio::Time(), 0, settings);
    SoundLog::Add(Audio::Time(), sample->Name(), settings.pitch, settings.volume, {});
}

void AudioSource::Stop() {
    StopSample();
    m_StartPosition = 0;
    for (OneShot& shot : m_OneShots) shot.playback.Stop();
    m_OneShots.clear();
}

void AudioSource::Pause() {
    m_Playback.Pause();
    for (OneShot& shot : m_OneShots) shot.playback.Pause();
}

void AudioSource::Resume() {
    m_Playback.Resume();
    for (OneShot& shot : m_OneShots) shot.playback.Resume();
}

bool AudioSource::IsPlaying() const {
    return m_Playback.IsPlaying() || std::ranges::any_of(m_OneShots, &Playback::IsPlaying, &OneShot::playback);
}

// Not IsEnabled: another component's OnCreate may start it before its own OnEnable.
bool AudioSource::MayStart() const { return IsOn() && !IsDestroyed() && Owner().IsActiveInTree(); }

void AudioSource::StopSample() {
    // The exchange forgets the entry, so that later settings can't change the log of a sound that
    // was stopped.
    if (HandOver* entry = SoundLog::Unbegun(std::exchange(m_LogEntry, -1))) entry->isCancelled = true;
    m_Playback.Stop();
}

void AudioSource::ApplySettings() {
    if (m_Playback.IsUnderWay()) m_Playback.Change(Settings());
    for (OneShot& shot : m_OneShots) {
        if (shot.playback.IsUnderWay()) shot.playback.Change(OneShotSettings(shot.volumeScale));
    }
    if (HandOver* entry = SoundLog::Unbegun(m_LogEntry)) {
        entry->volume = m_Volume;
        entry->pitch = m_Pitch;
    }
}

Playback::Settings AudioSource::Settings() const { return {Clamp01(m_Volume), m_Pitch, m_IsLooping, m_Group.IndexInMixer()}; }

Playback::Settings AudioSource::OneShotSettings(float volumeScale) const {
    // The scale comes after the clamp, so the product may pass 1: volume 0.8 with scale 1.5 gives
    // 1.2. A one-shot doesn't loop, even if the source does.
    return {Clamp01(m_Volume) * volumeScale, m_Pitch, false, m_Group.IndexInMixer()};
}
