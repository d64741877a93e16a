#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/data/prepared.h"
#include "engine/sound/mixing/sound_frames.h"

// A FLAC file of 16 bits, mono or stereo, held in memory. Another thread begins at once to decode it.
class StoredSound : public SoundFrames {
public:
    // Reads only the header. None, and a log line, for a file that is of another kind.
    static std::optional<Format> ReadFormat(const std::string& path);

    StoredSound(const std::string& path, const Format& format);

    // Waits until it is decoded; nobody may read it before. False, after a log line, for a damaged file.
    bool IsReadable();
    void Read(int channel, int64_t first, int count, float* to) const override;

private:
    // One channel after the other. 16 bits are half the memory of floats, for next to no time.
    using Values = std::unique_ptr<int16_t[]>;
    static Values Decode(const std::string& path, const Format& format);

    Prepared<Values> m_Decoding;
    const int16_t* m_Values = nullptr;  // once it is readable
};
