/*
 * Finds the file behind a sound's name and hands out its frames. A FLAC is played from one copy in
 * memory that its voices share, an Ogg gets a new stream for each playback. Load reads just the
 * format; the frames follow at LoadData or, at the latest, at FramesFrom.
 */
#include "engine/sound/audio_sample.h"

#include "engine/data/content.h"
#include "engine/data/log.h"
#include "engine/sound/mixing/audio_output.h"
#include "engine/sound/mixing/ogg_stream.h"

std::shared_ptr<AudioSample> AudioSample::Load(std::string_view name) {
    auto sample = std::make_shared<AudioSample>();
    sample->m_Name = name;
    auto path = Content::Locate(Join(name, ".flac"));
    sample->m_IsStreamed = !path;
    if (!path) path = Content::Locate(Join(name, ".ogg"));
    if (!path) return nullptr;
    const auto format = sample->m_IsStreamed ? OggStream::ReadFormat(*path) : StoredSound::ReadFormat(*path);
    if (!format) return nullptr;
    sample->m_Path = *path;
    sample->m_Format = *format;
    return sample;
}

void AudioSample::LoadData() {
    if (m_Held || IsStreamed()) return;
    // Voices may still hold frames that were released; those are taken up again instead of read
    // twice.
    m_Held = m_InMemory.lock();
    if (!m_Held) m_InMemory = m_Held = std::make_shared<StoredSound>(m_Path, m_Format);
}

void AudioSample::ReleaseData() {
    // The move leaves m_Held empty, so a second call does nothing.
    if (m_Held) AudioOutput::Get().Linger(std::move(m_Held));
}

std::shared_ptr<SoundFrames> AudioSample::FramesFrom(int64_t firstFrame) {
    if (IsStreamed()) return std::make_shared<OggStream>(m_Path, m_Format, firstFrame);
    LoadData();
    return m_Held->IsReadable() ? m_Held : nullptr;
}
