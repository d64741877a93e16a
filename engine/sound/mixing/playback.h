#pragma once

#include "engine/data/asset.h"
#include "engine/sound/mixing/voice.h"

class AudioSample;

// One playing of a sample, as the main thread knows it. Where it stands follows from the audio clock alone, so it is
// the same all through a frame, with or without a device, and nobody has to look after it while it plays.
class Playback {
public:
    struct Settings {
        float volume = 1, pitch = 1;
        bool isLooping = false;
        int group = 0;
    };

    // `position` is in seconds of the sample. A negative pitch plays backwards from there; from 0, from the end.
    void Start(Asset<AudioSample> sample, double time, double position, const Settings& settings);
    // These two only while it is under way.
    void Change(const Settings& settings);
    void Seek(double position);

    void Pause();
    void Resume();
    void Stop();

    // Waiting for its start, sounding or paused.
    bool IsUnderWay() const;
    bool IsWaiting() const;
    bool IsPlaying() const { return !m_IsPaused && IsUnderWay(); }
    double Position() const;

private:
    void StartVoice(double time, double position);
    void StopVoice();
    double Progress() const;
    bool IsBackwards() const;
    VoiceSettings ForVoice() const;

    Asset<AudioSample> m_Sample;
    Settings m_Settings;
    VoiceId m_Voice;
    double m_Time = 0;      // on the audio clock, from when it moves on; while paused, how long it has still to wait
    double m_Progress = 0;  // at that time: seconds of the sample, in the direction in which it plays
    bool m_IsPaused = false;
};
