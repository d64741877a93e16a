#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/sound/mixing/stored_sound.h"

// A sound as an Asset, named by its path without the ending: "sounds/soundUnlock" for a FLAC file, which is played from
// memory, "music/hub" for an Ogg file, which is streamed. Loading the asset reads no more than its length.
class AudioSample {
public:
    static std::shared_ptr<AudioSample> Load(std::string_view name);

    const std::string& Name() const { return m_Name; }
    double Length() const { return double(m_Format.length) / m_Format.rate; }  // seconds, at pitch 1
    int Rate() const { return m_Format.rate; }
    bool IsStreamed() const { return m_IsStreamed; }

    // Another thread begins to read its frames into memory, so that the first play doesn't have to.
    void LoadData();
    // They go when the last voice that plays them has ended, in the next frame at the earliest.
    void ReleaseData();
    bool HasData() const { return !m_InMemory.expired(); }

private:
    friend class Playback;
    std::shared_ptr<SoundFrames> FramesFrom(int64_t firstFrame);

    std::string m_Name, m_Path;
    SoundFrames::Format m_Format;
    bool m_IsStreamed = false;
    std::shared_ptr<StoredSound> m_Held;
    std::weak_ptr<StoredSound> m_InMemory;  // also while only voices hold them
};
