#pragma once

#include <atomic>
#include <string>

#include "engine/data/files.h"
#include "engine/sound/audio_callback.h"
#include "engine/sound/ring_queue.h"

// Writes what the loudspeaker gets between two moments of the audio clock into a WAV file: 16 bits, stereo.
// The audio thread only fills a queue. Dropped before it is finished, it leaves no file.
class AudioRecordAndWrite {
public:
    AudioRecordAndWrite(const std::string& path, double startTime, double endTime);

    bool Update();  // in every frame; false once something was lost or couldn't be written
    bool IsComplete() const { return m_WrittenFrames == m_EndFrame - m_StartFrame; }
    float Progress() const;
    [[nodiscard]] bool Finish() { return IsComplete() && m_File.Finish(); }

private:
    void Listen(const AudioBuffer& buffer);

    const int64_t m_StartFrame, m_EndFrame;
    int64_t m_WrittenFrames = 0;
    NewFile m_File;
    RingQueue<float> m_Heard;
    std::atomic<bool> m_HasOverflowed = false;
    AudioCallback m_Callback;
};
