/*
 * Reads WAV files of whole numbers into memory, cut down to 16 bits. Open has ReadHeader walk
 * through the chunks and note the format, the size of a value and where the data starts.
 * ReadFrames relies on these notes: it opens the file anew, reads the data in one go and sorts it
 * by channel into a StoredFrames, which no longer needs the file.
 */
#include "engine/sound/mixing/wav_file.h"

#include <algorithm>
#include <bit>
#include <fstream>
#include <string_view>
#include <vector>

#include "engine/data/log.h"
#include "engine/sound/mixing/lanes.h"

namespace {

constexpr uint32_t WholeNumbers = 1, Extended = 0xFFFE;  // kinds of format
constexpr int64_t MaxDataSize = 256 << 20;               // bytes; what is longer is music, and is streamed
constexpr int MaxChunks = 64;

uint32_t LittleEndian(const char* bytes, int size) {
    // Goes from the last byte to the first: 34 12 becomes 0x1234. `size` is at most 4. The cast
    // keeps bytes from 0x80 up from spreading their sign.
    uint32_t number = 0;
    while (size-- > 0) number = number << 8 | uint8_t(bytes[size]);
    return number;
}

// Held as 16 bits, one channel after the other: half the memory of floats, for next to no time.
class StoredFrames : public SoundFrames {
public:
    StoredFrames(const Format& format, std::unique_ptr<int16_t[]> values) : m_Values(std::move(values)) { m_Format = format; }

    void Read(int channel, int64_t first, int count, float* to) const override {
        for (first %= m_Format.length; count > 0; first = 0) {
            const int run = int(std::min<int64_t>(count, m_Format.length - first));
            Lanes::ToFloats(m_Values.get() + channel * m_Format.length + first, to, run);
            to += run;
            count -= run;
        }
    }

private:
    std::unique_ptr<int16_t[]> m_Values;
};

}  // namespace

std::optional<WavFile> WavFile::Open(const std::string& path) {
    WavFile file;
    file.m_Path = path;
    if (const char* fault = file.ReadHeader()) {
        Log::Warning(path, ": ", fault);
        return std::nullopt;
    }
    return file;
}

std::shared_ptr<SoundFrames> WavFile::ReadFrames() const {
    const auto [channels, rate, length] = m_Format;
    const int64_t count = length * channels;
    auto values = std::make_unique_for_overwrite<int16_t[]>(count);  // clearing them would take longer than reading
    // Such a file already lies as it is to be held, and is read straight into place, without a
    // second buffer.
    const bool isAsHeld = channels == 1 && m_ValueSize == 2 && std::endian::native == std::endian::little;
    std::vector<char> bytes(isAsHeld ? 0 : count * m_ValueSize);
    char* to = isAsHeld ? reinterpret_cast<char*>(values.get()) : bytes.data();
    // A read that comes up short fails as well, so a file that has shrunk since Open gives no
    // frames.
    if (!std::ifstream(m_Path, std::ios::binary).seekg(m_DataStart).read(to, count * m_ValueSize)) {
        Log::Warning(m_Path, ": can no longer be read");
        return nullptr;
    }
    for (int64_t i = 0; !isAsHeld && i < count; ++i) {
        // Keeps the upper two bytes of each value. In stereo of 24 bits, value 3 lies in bytes 9
        // to 11; 10 and 11 are taken, and go to frame 1 of the second channel.
        values[i % channels * length + i / channels] = int16_t(LittleEndian(&bytes[(i + 1) * m_ValueSize - 2], 2));
    }
    return std::make_shared<StoredFrames>(m_Format, std::move(values));
}

// Answers what is wrong with it, or nothing.
const char* WavFile::ReadHeader() {
    std::ifstream file(m_Path, std::ios::binary | std::ios::ate);
    // Is -1 if the file did not open; the test below then fails at its seek.
    const int64_t fileSize = file.tellg();
    char head[12];
    if (!file.seekg(0).read(head, 12) || std::string_view(head, 4) != "RIFF" || std::string_view(head + 8, 4) != "WAVE") {
        return "is no WAV file";
    }

    int64_t at = 12;
    for (int chunk = 0; chunk < MaxChunks && file.seekg(at).read(head, 8); ++chunk) {
        const std::string_view name(head, 4);
        const int64_t size = LittleEndian(head + 4, 4);
        at += 8;
        // Sizes come from the file itself. Checked against its real length, they cannot make
        // ReadFrames ask for more memory than the data calls for.
        if (at + size > fileSize) return "is cut off";
        if (name == "fmt ") {
            // Cleared, since the chunk may be shorter: what it lacks reads as 0, and a kind of 0
            // is refused.
            char format[26] = {};
            file.read(format, std::min<int64_t>(size, sizeof format));
            const uint32_t kind = LittleEndian(format, 2), bits = LittleEndian(format + 14, 2);
            if ((kind == Extended ? LittleEndian(format + 24, 2) : kind) != WholeNumbers) return "holds no whole numbers";
            if (bits != 16 && bits != 24 && bits != 32) return "has neither 16 nor 24 nor 32 bits";
            m_ValueSize = int(bits / 8);
            m_Format = {.channels = int(LittleEndian(format + 2, 2)), .rate = int(LittleEndian(format + 4, 4))};
        } else if (name == "data" && m_ValueSize > 0) {
            if (size > MaxDataSize) return "is too long";
            m_DataStart = at;
            // The max only prevents a division by 0; Fault refuses the 0 channels right after. A
            // frame cut short is dropped: 10 bytes of 16-bit stereo are 2 frames.
            m_Format.length = size / (std::max(m_Format.channels, 1) * m_ValueSize);
            return m_Format.Fault();
        }
        // Chunks begin at even places: after one of 5 bytes the next is 6 further on.
        at += size + size % 2;
    }
    return "holds no sound";
}
