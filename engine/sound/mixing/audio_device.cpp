/*
 * Lets SDL pull sound from the mixer and derives a smooth clock from the moments at which it asks.
 * Fill runs on SDL's audio thread, moves the estimate of when frame 0 would have been played, then
 * mixes. Frames reads that atomic estimate from the game's side, and IsLost watches whether the
 * mixer's count still grows.
 */
#include "engine/sound/mixing/audio_device.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/data/log.h"
#include "engine/sound/mixing/mixer.h"
#include "engine/time/date_time.h"

namespace {

constexpr double Follow = 1.0 / 32;     // of each buffer's lateness: systems ask for them in bursts
constexpr double Break = 0.1;           // seconds; a buffer later than this is a break, not a burst
constexpr int MaxIdleGameFrames = 120;  // a wireless headphone may take a second to wake

}  // namespace

std::unique_ptr<AudioDevice> AudioDevice::Open(Mixer& mixer) {
    // Made before the device is opened, since SDL gets its address for the callback.
    std::unique_ptr<AudioDevice> device(new AudioDevice(mixer));
    SDL_AudioSpec wanted{};
    wanted.freq = AudioRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = AudioChannels;
    wanted.samples = AudioBufferFrames;
    wanted.userdata = device.get();
    wanted.callback = [](void* self, Uint8* bytes, int size) {
        static_cast<AudioDevice*>(self)->Fill(reinterpret_cast<float*>(bytes), size / (AudioChannels * sizeof(float)));
    };

    if (SDL_WasInit(SDL_INIT_AUDIO) || SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        device->m_Id = SDL_OpenAudioDevice(nullptr, false, &wanted, nullptr, 0);
    }
    if (!device->m_Id) {
        Log::Warning("no sound device, the game stays silent: ", SDL_GetError());
        return nullptr;
    }
    // SDL opens a device paused.
    SDL_PauseAudioDevice(device->m_Id, false);
    return device;
}

int AudioDevice::Count() { return SDL_WasInit(SDL_INIT_AUDIO) ? SDL_GetNumAudioDevices(false) : 0; }

AudioDevice::~AudioDevice() {
    // Closing waits for a running callback, so Fill can't outlive the object.
    if (m_Id) SDL_CloseAudioDevice(m_Id);
}

double AudioDevice::Frames() const {
    const double filled = double(m_Mixer.FramesPlayed());
    // The limit makes the clock stand still when no more buffers are asked for.
    return std::min((Clock::SteadySeconds() - m_Origin) * AudioRate, filled);
}

bool AudioDevice::IsLost() {
    const int64_t frames = m_Mixer.FramesPlayed();
    m_IdleGameFrames = frames == m_FramesSeen ? m_IdleGameFrames + 1 : 0;
    m_FramesSeen = frames;
    return m_IdleGameFrames > MaxIdleGameFrames || SDL_GetAudioDeviceStatus(m_Id) == SDL_AUDIO_STOPPED;
}

void AudioDevice::SetSuspended(bool isSuspended) { SDL_PauseAudioDevice(m_Id, isSuspended); }

void AudioDevice::Fill(float* stereo, int frames) {
    // Taken before Mix, which raises FramesPlayed.
    const double origin = Clock::SteadySeconds() - double(m_Mixer.FramesPlayed()) / AudioRate;
    const double lateness = origin - m_Origin;
    // A buffer 0.032 s late moves the origin by 0.001 s; one 0.2 s late moves it by all of that.
    m_Origin = std::abs(lateness) > Break ? origin : m_Origin + lateness * Follow;
    m_Mixer.Mix({stereo, size_t(frames) * AudioChannels});
}
