#pragma once

#include <memory>
#include <vector>

#include "engine/sound/mixing/mixer.h"

class AudioDevice;

// Who drives the mixer, and the clock that follows from it: the sound device or, while there is none, the null device,
// which plays exactly the time that it is given and mixes only if a callback is there to hear it.
class AudioOutput {
public:
    static AudioOutput& Get();
    ~AudioOutput();

    Mixer mixer;

    void OpenDevice();
    // Back to the null device, to silence and to time 0.
    void Reset();
    bool HasDevice() const { return m_Device != nullptr; }
    void SetSuspended(bool isSuspended);

    // Reads the clock; the null device first plays the frame's time.
    void BeginFrame();
    void Submit();
    // What the null device does between two frames; a real one needs no telling.
    void PlayOn(int64_t timeUnits);

    double Time() const { return m_Time; }
    // Keeps a sound's frames in memory until the next frame begins.
    void Linger(std::shared_ptr<SoundFrames> sound) { m_Lingering.push_back(std::move(sound)); }

private:
    AudioOutput();

    void WatchDevice();

    std::unique_ptr<AudioDevice> m_Device;
    bool m_WantsDevice = false;
    int m_DeviceCount = 0;  // at the last try to open one
    double m_Time = 0;
    int64_t m_Owed = 0;  // by the null device, less than one frame of sound: in time units × the rate
    std::vector<std::shared_ptr<SoundFrames>> m_Lingering;
};
