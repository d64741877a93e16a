#pragma once

#include "engine/objects/component.h"
#include "engine/sound/audio.h"
#include "engine/sound/audio_sample.h"
#include "engine/sound/mixer_group.h"
#include "engine/sound/mixing/playback.h"
#include "engine/sound/sound_log.h"

// Plays one sample at a time, and one-shots on top of it. Switching it or its object off stops all of that, and while
// it is off nothing starts. No change clicks. It has no frame work, so an idle one costs nothing.
class AudioSource : public Component {
public:
    bool playsWhenEnabled = false;

    ~AudioSource() override;

    const Asset<AudioSample>& Sample() const { return m_Sample; }
    void SetSample(Asset<AudioSample> sample);  // another one stops what plays
    double SampleLength() const;                // seconds at pitch 1; 0 without a sample
    float Volume() const { return m_Volume; }
    void SetVolume(float volume);  // held between 0 and 1
    float Pitch() const { return m_Pitch; }
    void SetPitch(float pitch);  // a factor of speed; below 0 it plays backwards, unless it is streamed
    void SetLooping(bool isLooping);
    MixerGroup Group() const { return m_Group; }
    void SetGroup(MixerGroup group);

    // Seconds into the sample. The next start begins where it was set since the last start or stop, else at 0.
    double Position() const;
    void SetPosition(double seconds);

    void Play() { PlayAt(Audio::Time()); }
    // Exact to the sample; a time that has passed means now. What it was playing or waiting for is dropped.
    void PlayAt(double audioTime, const SoundLabel& label = {});
    // Follows the source's volume, pitch and group. The scale may lie above 1. Without a sample nothing happens.
    void PlayOneShot(const Asset<AudioSample>& sample, float volumeScale = 1);
    void Stop();
    void Pause();
    void Resume();

    bool IsPlaying() const;                                    // from the moment it is queued; not while it is paused
    bool IsWaiting() const { return m_Playback.IsWaiting(); }  // queued, and its time has not come

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;

private:
    friend Declaration<AudioSource>;

    struct OneShot {
        Playback playback;
        float volumeScale;
    };

    bool MayStart() const;
    void StopSample();
    void ApplySettings();
    Playback::Settings Settings() const;
    Playback::Settings OneShotSettings(float volumeScale) const;

    Asset<AudioSample> m_Sample;
    float m_Volume = 1, m_Pitch = 1;
    bool m_IsLooping = false;
    MixerGroup m_Group;

    int m_LogEntry = -1;
    double m_StartPosition = 0;
    Playback m_Playback;
    std::vector<OneShot> m_OneShots;
};

// Only a mark: sounds have no place, and are heard with or without one.
class AudioListener : public Component {};
