#pragma once

#include "engine/drawing/picture_memory.h"
#include "engine/drawing/sorting_group.h"

// A group of large sheets that lie over each other and seldom change: sky, rings, far hills. While they look the same
// from frame to frame, one kept picture of them is painted instead. It notices by itself when a colour, a place, the
// camera or the screen changes; so keep what always moves out of it.
class StillScenery : public SortingGroup {
public:
    bool ShowsKeptPicture() const { return m_IsKept; }

protected:
    void OnDisable() override;
    void Draw(Batch& batch) override;

private:
    PictureMemory m_Memory;
    uint64_t m_LastBegin = 0;
    int m_StillFrames = 0;
    bool m_IsKept = false;
    std::unique_ptr<Texture> m_Picture;
};
