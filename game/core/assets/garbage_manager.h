#pragma once

#include "engine/objects/component.h"

// Lets go of unused assets inside a scene, after actions that leave many behind. Only with the Tuner's
// disableAutoGarbageCleaner; otherwise that waits for a scene switch.
class GarbageManager : public SingletonComponent<GarbageManager> {
public:
    int garbageCollectTime = 5;  // frames for which further requests are ignored
    int songPreviewMax = 6, songLikeMax = 1;

    void IncreaseSongPreview() { Count(m_SongPreview, songPreviewMax); }
    void IncreaseSongLike() { Count(m_SongLike, songLikeMax); }
    void Activate();
    bool IsActive() const { return Time::FrameCount() < m_ActiveUntilFrame; }

private:
    void Count(int& counter, int max);

    int m_SongPreview = 0, m_SongLike = 0;
    int64_t m_ActiveUntilFrame = 0;
};
