#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "engine/data/files.h"
#include "engine/sound/audio_callback.h"
#include "engine/sound/ring_queue.h"

// Writes what the loudspeaker gets into a WAV file, 16 bits, stereo: from one moment of the audio clock to the song's end, and
// on for up to two seconds while its last notes ring. The audio thread only fills a queue. Dropped before it is finished, it
// leaves no file.
class AudioRecordAndWrite {
public:
    AudioRecordAndWrite(const std::string& path, double startTime, double endTime);

    bool Update();      // in every frame; false once something was lost or couldn't be written
    void EndSongNow();  // its notes still ring out
    bool HasBegun() const { return m_HeardFrames > 0; }
    bool IsComplete() const { return m_IsComplete; }
    float Progress() const;
    [[nodiscard]] bool Finish();

private:
    void Listen(const AudioBuffer& buffer);
    void Take(float left, float right);

    const int64_t m_StartFrame;
    int64_t m_SongFrames, m_HeardFrames = 0, m_WrittenFrames = 0;
    NewFile m_File;
    std::string m_Bytes, m_Silence;  // still to be written; the second only if another sound follows
    bool m_IsComplete = false;
    RingQueue<float> m_Heard;
    std::atomic<bool> m_HasOverflowed = false;
    AudioCallback m_Callback;
};
