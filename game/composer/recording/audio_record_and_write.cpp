#include "game/composer/recording/audio_record_and_write.h"

#include <cmath>

#include "engine/sound/audio.h"

namespace {
constexpr int QueueSeconds = 8;
constexpr int FrameBytes = AudioChannels * 2;
constexpr int HeaderBytes = 44;
constexpr double MostLate = 2;  // seconds after which the end is no longer waited for

void Append(std::string& bytes, int64_t number, int size) {
    for (int index = 0; index < size; ++index) bytes += static_cast<char>(number >> (8 * index));
}

std::string Header(int64_t frames) {
    std::string header = "RIFF";
    Append(header, HeaderBytes - 8 + frames * FrameBytes, 4);
    header += "WAVEfmt ";
    Append(header, 16, 4);  // the size of this block
    Append(header, 1, 2);   // plain samples
    Append(header, AudioChannels, 2);
    Append(header, AudioRate, 4);
    Append(header, AudioRate * FrameBytes, 4);
    Append(header, FrameBytes, 2);
    Append(header, 16, 2);  // bits
    header += "data";
    Append(header, frames * FrameBytes, 4);
    return header;
}
}  // namespace

AudioRecordAndWrite::AudioRecordAndWrite(const std::string& path, double startTime, double endTime)
    : m_StartFrame(std::llround(startTime * AudioRate)),
      m_EndFrame(m_StartFrame + std::llround((endTime - startTime) * AudioRate)),
      m_File(path),
      m_Heard(QueueSeconds * AudioRate * AudioChannels),
      m_Callback(EAudioStage::Listen, [this](const AudioBuffer& buffer) { Listen(buffer); }) {
    m_File.Write(Header(m_EndFrame - m_StartFrame));
}

void AudioRecordAndWrite::Listen(const AudioBuffer& buffer) {
    const int64_t first = std::llround(buffer.time * AudioRate), count = std::ssize(buffer.samples) / AudioChannels;
    const int64_t from = std::clamp<int64_t>(m_StartFrame - first, 0, count),
                  to = std::clamp<int64_t>(m_EndFrame - first, from, count);
    const auto part = buffer.samples.subspan(from * AudioChannels, (to - from) * AudioChannels);
    if (m_Heard.Push(part) < part.size()) m_HasOverflowed = true;
}

bool AudioRecordAndWrite::Update() {
    std::string bytes;
    m_Heard.PopAll([&](float value) { Append(bytes, std::lrint(std::clamp(value, -1.f, 1.f) * 32767), 2); });
    m_WrittenFrames += std::ssize(bytes) / FrameBytes;
    const bool isOverdue = !IsComplete() && Audio::Time() > double(m_EndFrame) / AudioRate + MostLate;
    return m_File.Write(bytes) && !m_HasOverflowed && !isOverdue;
}

float AudioRecordAndWrite::Progress() const { return float(m_WrittenFrames) / float(m_EndFrame - m_StartFrame); }
