/*
 * Turns the sound of the audio clock's chosen stretch into a WAV file. Listen runs on the audio
 * thread and only pushes samples into a queue; Update empties it in each frame, and Take fades,
 * converts and gathers them as bytes for the file. Once the song's frames are through, Take goes
 * on until the ringing falls silent or its time is up. Finish then goes back to the start and
 * writes the header with the true length.
 */
#include "game/composer/recording/audio_record_and_write.h"

#include <cmath>

#include "engine/sound/audio.h"

namespace {
constexpr int QueueSeconds = 8;
constexpr int FrameBytes = AudioChannels * 2;
constexpr int HeaderBytes = 44;
constexpr double MostLate = 2;  // seconds after which the end is no longer waited for
constexpr int MostRingFrames = 2 * AudioRate, FadeFrames = AudioRate / 2;
constexpr int SilentFrames = AudioRate / 10;  // after which nothing more is expected
constexpr float Silent = 1e-3f;

// Writes the lowest byte first, as WAV wants it: 300 in two bytes becomes 44, 1.
void Append(std::string& bytes, int64_t number, int size) {
    for (int index = 0; index < size; ++index) bytes += static_cast<char>(number >> (8 * index));
}

std::string Header(int64_t frames) {
    std::string header = "RIFF";
    // The size leaves out the first 8 bytes, so a file without samples says 36.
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

// m_Callback is declared last, so it is built after the queue and the flag that Listen uses, and
// destroyed before them.
AudioRecordAndWrite::AudioRecordAndWrite(const std::string& path, double startTime, double endTime)
    : m_StartFrame(std::llround(startTime * AudioRate)),
      m_SongFrames(std::llround((endTime - startTime) * AudioRate)),
      m_File(path),
      m_Heard(QueueSeconds * AudioRate * AudioChannels),
      m_Callback(EAudioStage::Listen, [this](const AudioBuffer& buffer) { Listen(buffer); }) {
    m_File.Write(Header(0));  // its place
}

void AudioRecordAndWrite::Listen(const AudioBuffer& buffer) {
    const int64_t first = std::llround(buffer.time * AudioRate), count = std::ssize(buffer.samples) / AudioChannels;
    // Skips what lies before the start. If the start is frame 1000, a buffer of 512 frames from
    // 800 loses its first 200, one from 400 loses all, and one from 1200 loses none.
    const int64_t from = std::clamp<int64_t>(m_StartFrame - first, 0, count);
    const auto part = buffer.samples.subspan(from * AudioChannels);
    // A gap would shift all that follows, so a full queue makes Update fail for good.
    if (m_Heard.Push(part) < part.size()) m_HasOverflowed = true;
}

bool AudioRecordAndWrite::Update() {
    std::vector<float> heard;
    m_Heard.PopAll([&](float value) { heard.push_back(value); });
    for (size_t at = 0; at + 1 < heard.size(); at += AudioChannels) Take(heard[at], heard[at + 1]);
    // Counted before the bytes are handed over and emptied below.
    m_WrittenFrames += std::ssize(m_Bytes) / FrameBytes;
    const double end = double(m_StartFrame + m_SongFrames + MostRingFrames) / AudioRate;
    const bool isOverdue = !m_IsComplete && Audio::Time() > end + MostLate;
    return m_File.Write(std::exchange(m_Bytes, {})) && !m_HasOverflowed && !isOverdue;
}

void AudioRecordAndWrite::Take(float left, float right) {
    if (m_IsComplete) return;
    // Negative during the song, 0 at the first frame after it.
    const int64_t ringing = m_HeardFrames++ - m_SongFrames;
    // Full until 1.5 seconds after the song's end, half at 1.75, and nothing at 2.
    const float gain = std::clamp(float(MostRingFrames - ringing) / FadeFrames, 0.f, 1.f);
    std::string frame;
    for (const float value : {left, right}) Append(frame, std::lrint(std::clamp(value * gain, -1.f, 1.f) * 32767), 2);

    // Quiet frames after the end wait here. They are written only if a louder one follows, so a
    // pause between echoes keeps its length and the silent tail is left out.
    m_Silence += frame;
    const bool isSilent = ringing >= 0 && std::max(std::abs(left), std::abs(right)) * gain < Silent;
    if (!isSilent) m_Bytes += std::exchange(m_Silence, {});
    m_IsComplete = ringing >= MostRingFrames || std::ssize(m_Silence) > SilentFrames * FrameBytes;
}

void AudioRecordAndWrite::EndSongNow() {
    const int64_t now = std::llround(Audio::Time() * AudioRate) - m_StartFrame;
    // The end only ever moves forward in time to now, and never before frames already taken, which
    // would start the fade too far along.
    m_SongFrames = std::min(m_SongFrames, std::max(now, m_HeardFrames));
}

float AudioRecordAndWrite::Progress() const { return std::min(float(m_HeardFrames) / float(m_SongFrames), 1.f); }

bool AudioRecordAndWrite::Finish() {
    return m_IsComplete && m_File.Seek(0) && m_File.Write(Header(m_WrittenFrames)) && m_File.Finish();
}
