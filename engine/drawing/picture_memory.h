#pragma once

#include "engine/drawing/batch.h"

// Knows again what was painted: where nothing moves, the same triangles come frame after frame.
class PictureMemory {
public:
    // True where the batch, from that quad on, looks as it did before; else it is remembered in place of that.
    bool Knows(const Batch& batch, size_t firstQuad = 0);
    void Forget();

    std::span<const Batch::Quad> Quads() const { return m_Quads; }

private:
    std::vector<Batch::Quad> m_Quads;
    uint64_t m_Fingerprint = 0;  // of the textures, the screen and its background
};
