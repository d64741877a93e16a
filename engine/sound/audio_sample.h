#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/sound/mixing/wav_file.h"

// A sound as an Asset, named by its path without the ending: "sounds/soundUnlock" for a WAV file, which is played from
// memory, "music/hub" for an Ogg file, which is streamed. Loading the asset reads no more than its length.
class AudioSample {
public:
    static std::shared_ptr<AudioSample> Load(std::string_view name);

    const std::string& Name() const { return m_Name; }
    double Length() const { return double(m_Format.length) / m_Format.rate; }  // seconds, at pitch 1
    int Rate() const { return m_Format.rate; }
    bool IsStreamed() const { return !m_Wav; }

    // Reads its frames into memory now, so that the first play doesn't have to.
    void LoadData();
    // They go when the last voice that plays them has ended, in the next frame at the earliest.
    void ReleaseData();
    bool HasData() const { return !m_InMemory.expired(); }

private:
    friend class Playback;
    std::shared_ptr<SoundFrames> FramesFrom(int64_t firstFrame);

    std::string m_Name, m_Path;
    SoundFrames::Format m_Format;
    std::optional<WavFile> m_Wav;
    std::shared_ptr<SoundFrames> m_Held;
    std::weak_ptr<SoundFrames> m_InMemory;  // also while only voices hold them
};
