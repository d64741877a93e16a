#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

class Mixer;

// The loudspeaker: has the mixer fill its buffers on SDL's audio thread for as long as it lives.
class AudioDevice {
public:
    // None, and a log line, where there is no device.
    static std::unique_ptr<AudioDevice> Open(Mixer& mixer);
    // How many the system has now; cheap enough for every frame.
    static int Count();

    ~AudioDevice();

    // The frames played, smoothed between buffers; never more than the mixer has filled.
    double Frames() const;
    // Asked once a frame. True when it was pulled out, or has stopped asking for sound.
    bool IsLost();
    void SetSuspended(bool isSuspended);

private:
    explicit AudioDevice(Mixer& mixer) : m_Mixer(mixer) {}

    void Fill(float* stereo, int frames);

    Mixer& m_Mixer;
    uint32_t m_Id = 0;
    std::atomic<double> m_Origin = 0;  // when frame 0 would have been played, in seconds of the steady clock; 0 = unknown
    int64_t m_FramesSeen = 0;
    int m_IdleGameFrames = 0;
};
