/*
 * Compares a batch with the remembered one in two steps: a fingerprint of everything but the
 * quads, then the quads themselves, vertex by vertex. Only a difference replaces the remembered
 * quads.
 */
#include "engine/drawing/picture_memory.h"

#include "engine/drawing/graphics_card.h"

namespace {
constexpr float SameWithinPixels = 0.02f;  // what hangs on a moving camera wavers by rounding

bool LookAlike(const Batch::Quad& a, const Batch::Quad& b) {
    return std::ranges::equal(a, b, [](const Vertex& one, const Vertex& other) {
        return one.color == other.color && one.uv == other.uv && (one.position - other.position).Length() < SameWithinPixels;
    });
}
}  // namespace

bool PictureMemory::Knows(const Batch& batch, size_t firstQuad) {
    uint64_t fingerprint = GraphicsCard::LostTargets();
    const auto mix = [&fingerprint](uint64_t value) { fingerprint = (fingerprint ^ value) * 0x100000001b3 + 1; };
    mix(std::bit_cast<uint64_t>(batch.ScreenSize()));
    mix(std::bit_cast<uint32_t>(Rgba::Premultiplied(batch.background)));
    for (const Batch::Run& run : batch.Runs()) {
        // Runs that end before the first quad belong to earlier painters; counting from there
        // keeps their number out of the fingerprint.
        if (run.first + run.count <= firstQuad) continue;
        if (run.texture) GraphicsCard::MarkAsUsed(*run.texture);  // needed again the moment that anything moves
        mix(run.texture ? run.texture->Version() : 0);
        mix(run.first + run.count - firstQuad);
    }
    const auto quads = batch.Quads().subspan(firstQuad);
    // The fingerprint is replaced either way, the quads only on a mismatch. Slow drift thus adds
    // up against the old quads until it is noticed.
    if (std::exchange(m_Fingerprint, fingerprint) == fingerprint && std::ranges::equal(quads, m_Quads, LookAlike)) return true;
    m_Quads.assign(quads.begin(), quads.end());
    return false;
}

void PictureMemory::Forget() {
    m_Quads.clear();
    m_Fingerprint = 0;
}
