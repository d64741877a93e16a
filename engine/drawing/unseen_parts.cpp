/*
 * Goes through a batch from the last quad painted to the first and remembers in m_Hidden which
 * tiles solid paint has covered so far. For a large upright quad OnScreen works out the tiles it
 * shows in and fills, Cut takes away the hidden ones, and KeepTiles turns the remainder into
 * smaller quads. Other quads pass whole and hide nothing. The results gather front to back and are
 * appended in reverse, so the batch that is returned is in painting order again.
 */
#include "engine/drawing/unseen_parts.h"

#include "engine/drawing/bounds.h"

namespace {
constexpr int Tiles = Coverage::Cells;
constexpr float LeastShare = 0.02f;  // of the screen: cutting a smaller quad costs more than painting it

// Takes opposite corners in either order, so a mirrored quad gives a proper rectangle too.
Rect PixelsOf(const Batch::Quad& quad) { return Including({quad[0].position, quad[0].position}, quad[2].position); }

bool IsWorthCutting(const Batch::Quad& quad, Vector2 screen) {
    const auto& [a, b, c, d] = quad;
    const Vector2 size = c.position - a.position;
    // On a screen of 1920 × 1080 the bound is 41472 pixels: 300 × 100 stays whole, 300 × 200 may
    // be cut. The negated comparison also turns away an area that is not a number.
    if (!(std::abs(size.x * size.y) >= LeastShare * screen.x * screen.y) || !std::isfinite(size.x * size.y)) return false;
    // With edges along the axes in both position and uv, corners 0 and 2 tell everything, and the
    // functions below read little else.
    const auto isUpright = [&](Vector2 Vertex::*of) {
        return b.*of == Vector2{(c.*of).x, (a.*of).y} && d.*of == Vector2{(a.*of).x, (c.*of).y};
    };
    const bool isDownwards = a.color == b.color && c.color == d.color, isSideways = a.color == d.color && b.color == c.color;
    return isUpright(&Vertex::position) && isUpright(&Vertex::uv) && (isDownwards || isSideways);
}

// Of a quad whose colours run one way.
Rgba ColorAt(const Batch::Quad& quad, Vector2 share) {
    const Rgba from = quad[0].color, to = quad[2].color;
    // Equal colours along the first edge mean that the change runs along y.
    const float way = quad[0].color == quad[1].color ? share.y : share.x;
    const auto blend = [way](uint8_t a, uint8_t b) { return static_cast<uint8_t>(std::lerp(a, b, Rgba::Share(way)) + 0.5f); };
    return {blend(from.r, to.r), blend(from.g, to.g), blend(from.b, to.b), blend(from.a, to.a)};
}

Vertex VertexAt(const Batch::Quad& quad, Vector2 pixel) {
    const Vector2 size = quad[2].position - quad[0].position, way = pixel - quad[0].position;
    const Vector2 share{way.x / size.x, way.y / size.y}, uv = quad[0].uv + (quad[2].uv - quad[0].uv) * share;
    return {pixel, ColorAt(quad, share), {Rgba::Share(uv.x), Rgba::Share(uv.y)}};  // SDL refuses what rounding has pushed outside
}

// What a quad shows in one column or row of tiles.
struct Stripe {
    uint64_t cells = 0;  // of its texture's coverage; none where it doesn't reach this stripe
    bool isFilled = false;
};

// Works on one axis at a time. With tiles of 30 pixels, a quad from 45 to 120 reaches tile 1
// without filling it, fills tiles 2 and 3, and leaves tile 4 empty, since it only touches its
// edge.
std::array<Stripe, Tiles> StripesOf(const Batch::Quad& quad, float Vector2::*axis, Vector2 tile, Vector2 screen) {
    const Rect pixels = PixelsOf(quad);
    const float start = quad[0].position.*axis, startCell = quad[0].uv.*axis * Tiles;
    const float cellsPerPixel = (quad[2].uv.*axis * Tiles - startCell) / (quad[2].position.*axis - start);
    const auto cellAt = [&](float pixel) {
        return static_cast<int>(Clamp(startCell + (pixel - start) * cellsPerPixel, 0.f, Tiles - 1.f));
    };
    std::array<Stripe, Tiles> stripes;
    for (int index = 0; index < Tiles; ++index) {
        const float begin = index * tile.*axis, end = std::min(begin + tile.*axis, screen.*axis);
        const float from = std::max(begin, pixels.min.*axis), to = std::min(end, pixels.max.*axis);
        if (from >= to) continue;
        // A mirrored uv makes the cells run backwards, hence min and max. An end right on a border
        // takes in the next cell as well, which can only make a tile count as more inked or less
        // solid, never hide something that shows.
        const int one = cellAt(from), other = cellAt(to);
        stripes[index] = {Coverage::Bits(std::min(one, other), std::max(one, other)), from == begin && to == end};
    }
    return stripes;
}

// The tiles of the screen that a quad shows in, and those that it fills with solid colour.
Coverage OnScreen(const Texture* texture, const Batch::Quad& quad, Vector2 tile, Vector2 screen) {
    const auto columns = StripesOf(quad, &Vector2::x, tile, screen), rows = StripesOf(quad, &Vector2::y, tile, screen);
    const Coverage* known = texture ? texture->KnownCoverage() : nullptr;
    const bool isOpaque = quad[0].color.a == 255 && quad[2].color.a == 255;
    Coverage tiles;
    for (int row = 0; row < Tiles; ++row) {
        if (!rows[row].cells) continue;
        // Without known coverage everything counts as inked. Solid needs a filled row, opaque
        // corners and either known coverage or no texture at all, so a page not yet known hides
        // nothing.
        uint64_t inked = known ? 0 : ~0ull;
        uint64_t solid = (known || !texture) && rows[row].isFilled && isOpaque ? ~0ull : 0;
        // Visits each set bit, the lowest first: cells & (cells - 1) clears it.
        for (uint64_t cells = known ? rows[row].cells : 0; cells; cells &= cells - 1) {
            inked |= known->inked[std::countr_zero(cells)];
            solid &= known->solid[std::countr_zero(cells)];
        }
        for (int column = 0; column < Tiles; ++column) {
            const Stripe& stripe = columns[column];
            // One inked cell is enough to keep a tile, but it is solid only if the quad fills it
            // and all of its cells are solid.
            tiles.inked[row] |= uint64_t{(stripe.cells & inked) != 0} << column;
            tiles.solid[row] |= uint64_t{stripe.isFilled && (stripe.cells & ~solid) == 0} << column;
        }
    }
    return tiles;
}
}  // namespace

const Batch& UnseenParts::Without(const Batch& batch, size_t firstQuad) {
    m_Screen = batch.ScreenSize();
    m_Tile = {std::ceil(m_Screen.x / Tiles), std::ceil(m_Screen.y / Tiles)};  // whole pixels, so that cuts leave no seams
    m_Hidden = {};
    m_FrontToBack.clear();
    for (auto run = batch.Runs().rbegin(); run != batch.Runs().rend(); ++run) {
        // Quads before firstQuad are left out of the result, not copied.
        for (size_t index = run->first + run->count; index-- > std::max<size_t>(run->first, firstQuad);) {
            const Batch::Quad& quad = batch.Quads()[index];
            if (IsWorthCutting(quad, m_Screen)) {
                Cut(run->texture, quad);
            } else {
                m_FrontToBack.emplace_back(run->texture, quad);
            }
        }
    }
    m_Rest.Begin(m_Screen);
    for (auto kept = m_FrontToBack.rbegin(); kept != m_FrontToBack.rend(); ++kept) m_Rest.Append(kept->first, kept->second);
    return m_Rest;
}

void UnseenParts::Cut(const Texture* texture, const Batch::Quad& quad) {
    Coverage tiles = OnScreen(texture, quad, m_Tile, m_Screen);
    for (int row = 0; row < Tiles; ++row) {
        // The quad is cut before its own solid tiles are added; the other way round it would hide
        // itself.
        tiles.inked[row] &= ~m_Hidden[row];
        m_Hidden[row] |= tiles.solid[row];
    }
    KeepTiles(texture, quad, tiles.inked);
}

// Neighbours in a row, and rows that are alike, make one quad.
void UnseenParts::KeepTiles(const Texture* texture, const Batch::Quad& quad, const Coverage::Rows& tiles) {
    const auto corner = [this](int column, int row) { return Vector2{column * m_Tile.x, row * m_Tile.y}; };
    for (int top = 0, bottom = 0; top < Tiles; top = bottom) {
        while (bottom < Tiles && tiles[bottom] == tiles[top]) ++bottom;
        for (uint64_t rest = tiles[top]; rest;) {
            // Takes one unbroken group of columns: from bits 1101100 first columns 2 and 3, then 5
            // and 6. `right` lies one behind the last.
            const int left = std::countr_zero(rest), right = left + std::countr_one(rest >> left);
            rest &= ~Coverage::Bits(left, right - 1);
            // Tiles at the rim reach beyond the quad, so the part is trimmed to it. VertexAt
            // derives colour and uv from the position, which keeps mirrored quads mirrored.
            const auto [min, max] = Intersection(PixelsOf(quad), {corner(left, top), corner(right, bottom)});
            const Batch::Quad part{VertexAt(quad, min), VertexAt(quad, {max.x, min.y}), VertexAt(quad, max),
                                   VertexAt(quad, {min.x, max.y})};
            m_FrontToBack.emplace_back(texture, part);
        }
    }
}
