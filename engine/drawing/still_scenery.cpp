#include "engine/drawing/still_scenery.h"

#include "engine/drawing/bounds.h"
#include "engine/drawing/graphics_card.h"

COMPONENT(StillScenery, SortingGroup)

namespace {
constexpr int FramesToRest = 3;  // what moves only with the physics steps stands still in every sixth frame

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
    m_Memory.Forget();
    m_IsKept = false;
}

void StillScenery::Draw(Batch& batch) {
    const size_t firstQuad = batch.Quads().size();
    SortingGroup::Draw(batch);
    // A second camera must not paint into the picture that the first one is about to show.
    if (std::exchange(m_LastBegin, batch.Begins()) == batch.Begins()) return;
    if (!m_Memory.Knows(batch, firstQuad)) {
        m_StillFrames = 0;
        m_IsKept = false;
    }
    if (m_Memory.Quads().empty() || (!m_IsKept && ++m_StillFrames != FramesToRest)) return;

    if (!m_IsKept) {
        const int width = RoundToInt(batch.ScreenSize().x), height = RoundToInt(batch.ScreenSize().y);
        m_Picture = std::make_unique<Texture>(width, height);
        m_IsKept = GraphicsCard::Paint(batch, firstQuad, Color::Clear(), m_Picture.get());
        if (!m_IsKept) return;
    }
    batch.KeepFirst(firstQuad);
    batch.Append(m_Picture.get(), Covering(m_Memory.Quads(), batch.ScreenSize()));
}
