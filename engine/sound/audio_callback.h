#pragma once

#include <functional>
#include <span>

struct AudioBuffer {
    std::span<float> samples;  // interleaved; at most AudioBufferFrames frames, and not always as many
    int channels;
    double time;  // of its first frame, on the audio clock
};

enum class EAudioStage {
    Add,     // adds sound of its own, after the master volume and the limiter: a metronome
    Listen,  // gets what the loudspeaker gets: a recorder
};

// Has a function called with every buffer of the output, silent ones too, for as long as it lives. The function runs on
// the audio thread: no locks, no allocation, no log, no objects; atomics and a RingQueue lead to the main thread.
// Declare it after all that the function uses: once it is destroyed, no call is running.
class AudioCallback {
public:
    AudioCallback(EAudioStage stage, std::function<void(const AudioBuffer&)> function);
    AudioCallback(const AudioCallback&) = delete;
    ~AudioCallback();

    EAudioStage Stage() const { return m_Stage; }
    void operator()(const AudioBuffer& buffer) const { m_Function(buffer); }

private:
    const EAudioStage m_Stage;
    const std::function<void(const AudioBuffer&)> m_Function;
};
