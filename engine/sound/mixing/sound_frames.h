#pragma once

#include <cstdint>

// What a voice reads its sound from: a sample in memory, or a stream that is decoded ahead of it.
class SoundFrames {
public:
    struct Format {
        int channels = 1;  // 1 or 2
        int rate = 1;      // frames a second
        int64_t length = 0;

        // Why a file that says this of itself cannot be played, or nothing.
        const char* Fault() const {
            if (channels != 1 && channels != 2) return "is neither mono nor stereo";
            if (rate < 4000 || rate > 192000) return "has an impossible sample rate";
            return length > 0 ? nullptr : "holds no sound";
        }
    };

    virtual ~SoundFrames() = default;

    const Format& GetFormat() const { return m_Format; }

    // On the audio thread. `first` is not negative; beyond the length the sound begins again.
    virtual void Read(int channel, int64_t first, int count, float* to) const = 0;
    // On the audio thread: the voice will ask for no frame before this one.
    virtual void Passed(int64_t) {}
    // On the main thread, once a frame while the sound is heard.
    virtual void Prepare() {}

protected:
    Format m_Format;
};
