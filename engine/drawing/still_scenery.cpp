#include "engine/drawing/still_scenery.h"

#include "engine/drawing/bounds.h"
#include "engine/drawing/graphics_card.h"

COMPONENT(StillScenery, SortingGroup)

namespace {
constexpr int FramesToRest = 3;            // what moves only with the physics steps stands still in every sixth frame
constexpr float SameWithinPixels = 0.02f;  // what hangs on a moving camera wavers by rounding

bool LookAlike(const Batch::Quad& a, const Batch::Quad& b) {
    return std::ranges::equal(a, b, [](const Vertex& one, const Vertex& other) {
        return one.color == other.color && one.uv == other.uv && (one.position - other.position).Length() < SameWithinPixels;
    });
}

// Shows the part of a picture of the whole screen that the quads cover.
Batch::Quad Covering(std::span<const Batch::Quad> quads, Vector2 screen) {
    Rect covered{quads[0][0].position, quads[0][0].position};
    for (const Batch::Quad& quad : quads) {
        for (const Vertex& vertex : quad) covered = Including(covered, vertex.position);
    }
    const auto corner = [screen](float x, float y) {
        const Vector2 share{Rgba::Share(x / screen.x), Rgba::Share(y / screen.y)};
        return Vertex{share * screen, Rgba::Premultiplied(Color::White()), share};
    };
    const auto [first, last] = Grown(covered, 1);
    return {corner(first.x, first.y), corner(last.x, first.y), corner(last.x, last.y), corner(first.x, last.y)};
}
}  // namespace

void StillScenery::OnDisable() {
    SortingGroup::OnDisable();
    m_Picture.reset();
    m_Quads.clear();
    m_IsKept = false;
}

void StillScenery::Draw(Batch& batch) {
    const size_t firstQuad = batch.Quads().size();
    SortingGroup::Draw(batch);
    // A second camera must not paint into the picture that the first one is about to show.
    if (std::exchange(m_LastBegin, batch.Begins()) == batch.Begins()) return;
    if (!Remember(batch, firstQuad)) {
        m_StillFrames = 0;
        m_IsKept = false;
    }
    if (m_Quads.empty() || (!m_IsKept && ++m_StillFrames != FramesToRest)) return;

    if (!m_IsKept) {
        const int width = RoundToInt(batch.ScreenSize().x), height = RoundToInt(batch.ScreenSize().y);
        m_Picture = std::make_unique<Texture>(width, height);
        m_IsKept = GraphicsCard::Paint(batch, firstQuad, Color::Clear(), m_Picture.get());
        if (!m_IsKept) return;
    }
    batch.KeepFirst(firstQuad);
    batch.Append(m_Picture.get(), Covering(m_Quads, batch.ScreenSize()));
}

// True where its triangles are those of the picture before.
bool StillScenery::Remember(const Batch& batch, size_t firstQuad) {
    uint64_t fingerprint = GraphicsCard::LostTargets();
    const auto mix = [&fingerprint](uint64_t value) { fingerprint = (fingerprint ^ value) * 0x100000001b3 + 1; };
    mix(std::bit_cast<uint64_t>(batch.ScreenSize()));
    for (const Batch::Run& run : batch.Runs()) {
        if (run.first + run.count <= firstQuad) continue;
        if (run.texture) GraphicsCard::MarkAsUsed(*run.texture);  // needed again the moment that anything moves
        mix(run.texture ? run.texture->Version() : 0);
        mix(run.first + run.count - firstQuad);
    }
    const auto quads = batch.Quads().subspan(firstQuad);
    if (std::exchange(m_Fingerprint, fingerprint) == fingerprint && std::ranges::equal(quads, m_Quads, LookAlike)) return true;
    m_Quads.assign(quads.begin(), quads.end());
    return false;
}
