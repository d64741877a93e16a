#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/sound/mixing/sound_frames.h"

// One playing of an Ogg Vorbis file, round and round. The main thread decodes some seconds ahead into a ring, a little
// each frame; the audio thread only copies. While nobody listens, nothing is opened or decoded.
class OggStream : public SoundFrames {
public:
    // None, and a log line, for a file that is damaged or of another kind.
    static std::optional<Format> ReadFormat(const std::string& path);

    OggStream(std::string path, const Format& format, int64_t firstFrame);
    ~OggStream() override;

    void Read(int channel, int64_t first, int count, float* to) const override;
    void Passed(int64_t frame) override;
    void Prepare() override;

private:
    class Decoder;

    void DecodeUpTo(int64_t end);
    void GiveUp();

    std::string m_Path;
    std::unique_ptr<Decoder> m_Decoder;
    std::vector<float> m_Ring;  // one channel after the other
    bool m_IsBroken = false;

    // Frames, counted on through the rounds: the ring holds those from the first to before the second.
    std::atomic<int64_t> m_Needed, m_Decoded = 0;
};
