/*
 * Decodes an Ogg Vorbis file piece by piece into a ring of floats, from which the voice gets its
 * copies. Prepare sets how far to go; DecodeUpTo writes the samples first and raises m_Decoded
 * after them, so that Read finds finished samples below that mark. Passed raises m_Needed, which
 * gives the room behind it back for decoding. Where decoding lags or has failed, Read fills in
 * silence.
 */
#include "engine/sound/mixing/ogg_stream.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>

#include "engine/data/log.h"

namespace {

constexpr int64_t RingFrames = 1 << 18;  // 5 s: music plays on through the longest load
constexpr int64_t LeastAhead = 1 << 15;  // decoded at once, whatever it costs: 3 ms of work
constexpr int64_t EachFrame = 1 << 12;   // beyond that, so that no frame pays for the whole ring

}  // namespace

class OggStream::Decoder {
public:
    explicit Decoder(const std::string& path) : m_IsOpen(ov_fopen(path.c_str(), &m_File) == 0) {}
    ~Decoder() {
        if (m_IsOpen) ov_clear(&m_File);
    }

    const char* Fault() {
        if (!m_IsOpen) return "is no Ogg Vorbis file";
        // A chained file can change its channels or rate from one part to the next, while
        // GetFormat describes the first alone.
        return ov_streams(&m_File) == 1 ? GetFormat().Fault() : "holds more than one sound";
    }

    Format GetFormat() {
        const vorbis_info* info = ov_info(&m_File, 0);
        return {info->channels, int(std::min(info->rate, 1L << 30)), ov_pcm_total(&m_File, 0)};
    }

    // Answers how many frames from `first` on lie in `channels`; 0 or less for a fault.
    long Decode(int64_t first, int most, float**& channels) {
        // Seeks only if the wanted frame is not the next one anyway, as at a new round or after a
        // skip.
        if (ov_pcm_tell(&m_File) != first && ov_pcm_seek(&m_File, first) != 0) return 0;
        return ov_read_float(&m_File, &channels, most, nullptr);
    }

private:
    OggVorbis_File m_File;
    bool m_IsOpen;
};

std::optional<SoundFrames::Format> OggStream::ReadFormat(const std::string& path) {
    Decoder decoder(path);
    if (const char* fault = decoder.Fault()) {
        Log::Warning(path, ": ", fault);
        return std::nullopt;
    }
    return decoder.GetFormat();
}

OggStream::OggStream(std::string path, const Format& format, int64_t firstFrame) : m_Path(std::move(path)), m_Needed(firstFrame) {
    m_Format = format;
}

OggStream::~OggStream() = default;

void OggStream::Read(int channel, int64_t first, int count, float* to) const {
    // With m_Decoded at 1000, `first` at 900 and `count` at 256, 100 frames are copied and 156 are
    // silent.
    const int ready = int(std::clamp<int64_t>(m_Decoded - first, 0, count));
    for (int i = 0; i < ready; ++i) to[i] = m_Ring[channel * RingFrames + (first + i) % RingFrames];
    std::fill(to + ready, to + count, 0.f);
}

void OggStream::Passed(int64_t frame) {
    if (frame > m_Needed) m_Needed = frame;
}

void OggStream::Prepare() {
    if (m_IsBroken) return;
    if (!m_Decoder) {
        m_Decoder = std::make_unique<Decoder>(m_Path);
        if (m_Decoder->Fault() || m_Decoder->GetFormat().channels != m_Format.channels) return GiveUp();
        m_Ring.resize(m_Format.channels * RingFrames);
    }
    const int64_t needed = m_Needed;
    if (m_Decoded < needed) m_Decoded = needed;  // the voice went on without us
    // From 0 the first call decodes up to 32768; if needed is still 0, the next goes to 36864, and
    // so on up to 262144.
    DecodeUpTo(std::clamp(m_Decoded + EachFrame, needed + LeastAhead, needed + RingFrames));
}

void OggStream::DecodeUpTo(int64_t end) {
    for (int64_t next = m_Decoded; next < end; m_Decoded = next) {
        const int64_t inRing = next % RingFrames, inFile = next % m_Format.length;
        // Stops at the edge of the ring and at the end of the file, so that each copy is in one
        // piece: at frame 262100, 44 are left before the ring wraps.
        const int most = int(std::min({end - next, RingFrames - inRing, m_Format.length - inFile}));
        float** channels = nullptr;
        const long count = m_Decoder->Decode(inFile, most, channels);
        if (count <= 0) return GiveUp();
        for (int i = 0; i < m_Format.channels; ++i) std::copy_n(channels[i], count, m_Ring.data() + i * RingFrames + inRing);
        next += count;
    }
}

void OggStream::GiveUp() {
    Log::Warning(m_Path, ": is damaged, the rest stays silent");
    m_IsBroken = true;
}
