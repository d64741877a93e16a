#pragma once

#include <cstdint>

#include "engine/sound/audio_format.h"

class SoundFrames;

// The sums of one buffer. Most sounds are mono, and are added only once.
struct MixSums {
    alignas(16) float middle[AudioBufferFrames], left[AudioBufferFrames], right[AudioBufferFrames];
};

// Names a voice until it is over; from then on it names none.
struct VoiceId {
    int slot = -1;
    unsigned use = 0;
};

// What the main thread may change while a voice plays.
struct VoiceSettings {
    float volume = 1;
    double step = 1;  // frames of the sound for each frame of the output
    bool isLooping = false;
    int group = 0;

    bool operator==(const VoiceSettings&) const = default;
};

struct VoiceStart {
    SoundFrames* sound = nullptr;
    double frame = 0;     // of the output, with its fraction
    double position = 0;  // frames into the sound; from its end when it plays backwards
    bool isBackwards = false;
    bool fadesIn = false;  // over the first EdgeFrames, for a start in the middle of the sound
};

// One sound on its way through the mixer. Lives on the audio thread.
class MixerVoice {
public:
    // A sound fades over its last frames, 2 ms. Another that fades in over the same span joins it without a seam.
    static constexpr int EdgeFrames = 96;
    static constexpr int MaxStep = 8;

    void Start(const VoiceStart& start, const VoiceSettings& settings);
    void Change(const VoiceSettings& settings);
    void Stop();

    // Adds its part of `count` frames of the output from `first` on; without sums it only moves on.
    void Play(int64_t first, int count, float groupGain, MixSums* sums);

    int Group() const { return m_Settings.group; }
    bool IsOver() const { return m_State == EState::Over; }

private:
    enum class EState { Waiting, Sounding, Stopping, Over };

    int Begin(int64_t first, float gain);
    void RampTo(float gain);
    void Add(int channel, int count, float* sum) const;
    void Fetch(int channel, int64_t first, int count, float* to) const;
    void MoveOn(int count);

    EState m_State = EState::Over;
    VoiceStart m_Start;
    VoiceSettings m_Settings;
    double m_Position = 0;  // counts on through the rounds of a loop
    int64_t m_End = 0;      // where the sound ends, counted the same way
    float m_Gain = 0, m_TargetGain = 0, m_Slope = 0;
    int m_RampFrames = 0;  // that are left until the target is reached
};
