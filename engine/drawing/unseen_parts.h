#pragma once

#include "engine/drawing/batch.h"
#include "engine/drawing/coverage.h"

// Hills, waves and rings are sheets that mostly lie behind each other, and a cheap graphics card is slow at painting over.
// This cuts out of large upright quads, of one colour or of two that run into each other, the tiles of the screen where they are
// clear, or hidden by a solid part of a later one. The picture stays the same. It keeps its memory from frame to frame.
class UnseenParts {
public:
    const Batch& Without(const Batch& batch, size_t firstQuad = 0);  // good until the next call

private:
    void Cut(const Texture* texture, const Batch::Quad& quad);
    void KeepTiles(const Texture* texture, const Batch::Quad& quad, const Coverage::Rows& tiles);

    Vector2 m_Screen, m_Tile;  // pixels
    Coverage::Rows m_Hidden;   // tiles
    std::vector<std::pair<const Texture*, Batch::Quad>> m_FrontToBack;
    Batch m_Rest;
};
