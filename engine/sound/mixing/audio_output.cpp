/*
 * Carries the mixer through each game frame and keeps the audio time. BeginFrame looks after the
 * device, sends the waiting orders, lets the null device play, and only then reads the clock and
 * collects the voices that have ended.
 */
#include "engine/sound/mixing/audio_output.h"

#include <algorithm>

#include "engine/data/log.h"
#include "engine/sound/mixing/audio_device.h"
#include "engine/time/time.h"

AudioOutput& AudioOutput::Get() {
    static AudioOutput output;
    return output;
}

AudioOutput::AudioOutput() = default;
AudioOutput::~AudioOutput() = default;

void AudioOutput::OpenDevice() {
    m_WantsDevice = true;
    m_Device = AudioDevice::Open(mixer);
    m_DeviceCount = AudioDevice::Count();
}

void AudioOutput::Reset() {
    // The device goes first: mixer.Reset does the audio thread's work itself and must be alone
    // with the mixer.
    m_Device.reset();
    m_WantsDevice = false;
    mixer.Reset();
    m_Time = 0;
    m_Owed = 0;
    m_Lingering.clear();
}

void AudioOutput::SetSuspended(bool isSuspended) {
    if (m_Device) m_Device->SetSuspended(isSuspended);
}

void AudioOutput::BeginFrame() {
    if (m_WantsDevice) WatchDevice();
    Submit();
    PlayOn(Time::FrameUnits);
    // Time doesn't run back when a device comes or goes.
    m_Time = std::max(m_Time, (m_Device ? m_Device->Frames() : double(mixer.FramesPlayed())) / AudioRate);
    mixer.Collect();
    m_Lingering.clear();
}

void AudioOutput::Submit() {
    if (m_Device || mixer.HasCallbacks()) mixer.PrepareSounds();
    mixer.Submit();
}

void AudioOutput::PlayOn(int64_t timeUnits) {
    if (m_Device) return;
    // A game frame of 1/144 s owes 333 1/3 frames: 333 are played, and the third is carried over.
    m_Owed += timeUnits * AudioRate;
    int frames = int(m_Owed / Time::UnitsPerSecond);
    m_Owed %= Time::UnitsPerSecond;
    if (!mixer.HasCallbacks()) return mixer.Skip(frames);

    float stereo[AudioBufferFrames * AudioChannels];
    for (; frames > 0; frames -= AudioBufferFrames) {
        mixer.Mix({stereo, size_t(std::min(frames, AudioBufferFrames) * AudioChannels)});
    }
}

void AudioOutput::WatchDevice() {
    if (m_Device && m_Device->IsLost()) {
        Log::Warning("the sound device is gone");
        m_Device.reset();
        // Differs from a real count, so the check below tries again at once. If that fails, the
        // next try waits for another count.
        m_DeviceCount = -1;
    }
    // Headphones pulled out leave the loudspeaker, and they may come back.
    if (!m_Device && m_DeviceCount != AudioDevice::Count()) OpenDevice();
}
