#include "engine/sound/audio_sample.h"

#include "engine/data/content.h"
#include "engine/data/log.h"
#include "engine/sound/mixing/audio_output.h"
#include "engine/sound/mixing/ogg_stream.h"

std::shared_ptr<AudioSample> AudioSample::Load(std::string_view name) {
    auto sample = std::make_shared<AudioSample>();
    sample->m_Name = name;
    if (const auto wav = Content::Locate(Join(name, ".wav"))) {
        sample->m_Wav = WavFile::Open(*wav);
        if (!sample->m_Wav) return nullptr;
        sample->m_Format = sample->m_Wav->GetFormat();
        return sample;
    }
    const auto ogg = Content::Locate(Join(name, ".ogg"));
    const auto format = ogg ? OggStream::ReadFormat(*ogg) : std::nullopt;
    if (!format) return nullptr;
    sample->m_Path = *ogg;
    sample->m_Format = *format;
    return sample;
}

void AudioSample::LoadData() {
    if (m_Held || IsStreamed()) return;
    m_Held = m_InMemory.lock();
    if (!m_Held) m_InMemory = m_Held = m_Wav->ReadFrames();
}

void AudioSample::ReleaseData() {
    if (m_Held) AudioOutput::Get().Linger(std::move(m_Held));
}

std::shared_ptr<SoundFrames> AudioSample::FramesFrom(int64_t firstFrame) {
    if (IsStreamed()) return std::make_shared<OggStream>(m_Path, m_Format, firstFrame);
    LoadData();
    return m_Held;
}
