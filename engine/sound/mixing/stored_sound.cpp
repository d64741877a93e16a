/*
 * Holds a FLAC file as 16-bit values, decoded by a small pool of threads of its own. ReadFormat
 * judges the header; the constructor then queues Decode, in which the FLAC library hands block
 * after block to Store and its errors to NoteDamage, both working on one Target. IsReadable waits
 * for the result and sets m_Values, so it must have answered true before the first Read.
 */
#include "engine/sound/mixing/stored_sound.h"

#include <FLAC/metadata.h>
#include <FLAC/stream_decoder.h>

#include <algorithm>

#include "engine/data/log.h"
#include "engine/sound/mixing/lanes.h"

namespace {

constexpr int64_t MaxLength = 1 << 26;  // frames; what is longer is music, and is streamed

const char* Fault(const FLAC__StreamMetadata_StreamInfo& info, const SoundFrames::Format& format) {
    if (info.bits_per_sample != 16) return "has more or less than 16 bits";
    // A FLAC header may give the length as 0, for unknown. format.Fault refuses that, and Decode
    // can rely on the length to size its memory.
    return format.length > MaxLength ? "is too long" : format.Fault();
}

// Their own, so that no picture waits behind the sounds of a whole band.
Threads& Decoders() {
    static Threads threads(2);
    return threads;
}

struct Target {
    const SoundFrames::Format& format;
    int16_t* values;
    int64_t filled = 0;
    bool isDamaged = false;
};

FLAC__StreamDecoderWriteStatus Store(const FLAC__StreamDecoder*, const FLAC__Frame* block, const FLAC__int32* const channels[],
                                     void* client) {
    Target& target = *static_cast<Target*>(client);
    const auto& [channelCount, rate, length] = target.format;
    const int64_t count = block->header.blocksize;
    // Keeps the copy within the memory: with 8192 of 10000 frames filled, a block of 4096 is more
    // than the 1808 left. The abort leaves `filled` short, by which Decode knows the file as
    // damaged.
    if (int(block->header.channels) != channelCount || count > length - target.filled) {
        return FLAC__STREAM_DECODER_WRITE_STATUS_ABORT;
    }
    // Channel i begins at i * length. The values fit into 16 bits, as ReadFormat lets no other
    // depth pass.
    for (int i = 0; i < channelCount; ++i) std::copy_n(channels[i], count, target.values + i * length + target.filled);
    target.filled += count;
    return FLAC__STREAM_DECODER_WRITE_STATUS_CONTINUE;
}

// The decoder may go on after an error, so the damage is noted here and judged at the end.
void NoteDamage(const FLAC__StreamDecoder*, FLAC__StreamDecoderErrorStatus, void* client) {
    static_cast<Target*>(client)->isDamaged = true;
}

}  // namespace

std::optional<SoundFrames::Format> StoredSound::ReadFormat(const std::string& path) {
    FLAC__StreamMetadata header{};
    const bool isFlac = FLAC__metadata_get_streaminfo(path.c_str(), &header);
    const auto& info = header.data.stream_info;
    const Format format{int(info.channels), int(info.sample_rate), int64_t(info.total_samples)};
    const char* fault = isFlac ? Fault(info, format) : "is no FLAC file";
    if (!fault) return format;
    Log::Warning(path, ": ", fault);
    return std::nullopt;
}

// The task takes copies of path and format and does not touch this object, whose m_Format is set
// only after the task is handed over.
StoredSound::StoredSound(const std::string& path, const Format& format)
    : m_Decoding(Decoders(), [path, format] { return Decode(path, format); }) {
    m_Format = format;
}

bool StoredSound::IsReadable() {
    if (!m_Values) m_Values = m_Decoding.Wait().get();
    return m_Values;
}

void StoredSound::Read(int channel, int64_t first, int count, float* to) const {
    // Goes round as often as needed: with a length of 1000, 300 frames from 2900 on are 100 from
    // 900 and then 200 from 0.
    for (first %= m_Format.length; count > 0; first = 0) {
        const int run = int(std::min<int64_t>(count, m_Format.length - first));
        Lanes::ToFloats(m_Values + channel * m_Format.length + first, to, run);
        to += run;
        count -= run;
    }
}

StoredSound::Values StoredSound::Decode(const std::string& path, const Format& format) {
    auto values = std::make_unique_for_overwrite<int16_t[]>(format.length * format.channels);
    Target target{format, values.get()};
    const std::unique_ptr<FLAC__StreamDecoder, decltype(&FLAC__stream_decoder_delete)> decoder(FLAC__stream_decoder_new(),
                                                                                               FLAC__stream_decoder_delete);
    // Neither call's result is looked at, since the check below covers both: if the file cannot be
    // opened, Store is not called and `filled` stays 0. Only values that were all written are
    // handed out, so the memory need not be cleared.
    FLAC__stream_decoder_init_file(decoder.get(), path.c_str(), Store, nullptr, NoteDamage, &target);
    FLAC__stream_decoder_process_until_end_of_stream(decoder.get());
    if (target.filled == format.length && !target.isDamaged) return values;
    Log::Warning(path, ": is damaged, and stays silent");
    return nullptr;
}
