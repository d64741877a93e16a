#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/sound/mixing/sound_frames.h"

// A WAV file of 16, 24 or 32 bit whole numbers, mono or stereo. Read here and not by SDL, which cannot tell the length
// without reading it all: most samples are known from the start and held only now and then.
class WavFile {
public:
    // Reads only the header. None, and a log line, for a file that is damaged or of another kind.
    static std::optional<WavFile> Open(const std::string& path);

    const SoundFrames::Format& GetFormat() const { return m_Format; }
    // None, and a log line, if the file is no longer what it was.
    std::shared_ptr<SoundFrames> ReadFrames() const;

private:
    const char* ReadHeader();

    std::string m_Path;
    SoundFrames::Format m_Format;
    int m_ValueSize = 0;      // bytes
    int64_t m_DataStart = 0;  // bytes into the file
};
