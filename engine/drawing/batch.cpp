/*
 * Collects a frame's rectangles as quads in pixels, grouped into runs of one texture. SetView and
 * SetPlacement fix how local points become pixels, and must come before the shapes they are meant
 * for. A sprite is drawn from the level that suits its size on screen; one in several pieces, or a
 * sliced one, is cut into rectangles by shares of 0 to 1. They all pass through AddRect and
 * AddQuad, and from there to Append, or to AddClipped while there are clips.
 */
#include "engine/drawing/batch.h"

#include "engine/drawing/bounds.h"
#include "engine/drawing/sprite.h"

namespace {
constexpr float LeastSharpness = 0.9f;  // a level may be enlarged so little before the next larger one is taken
constexpr float DoubleFrom = 1.25f;     // the double size costs four times the memory: it has to be worth it

bool IsReady(const Sprite::Level& level) {
    return std::ranges::all_of(level.pieces, [](const Sprite::Piece& piece) { return piece.texture->IsReady(); });
}

// While a zoom or a growing pop-up waits for a page, any other size is better than a frame that stands still.
// Where there is none yet, the frame waits for the smallest, whose page is read several times as fast.
const Sprite::Level& StandIn(const Sprite& sprite, const Sprite::Level& wanted) {
    // Asked for even if another level stands in, so that the wanted one can take over in a later
    // frame.
    for (const Sprite::Piece& piece : wanted.pieces) piece.texture->Prefetch();
    const auto ready = std::ranges::find_if(sprite.levels, IsReady);
    if (IsReady(wanted)) return wanted;
    return ready != sprite.levels.end() ? *ready : sprite.levels.back();
}

// `squaredScale`: of the screen's pixels for one of the sprite's.
const Sprite::Level& LevelFor(const Sprite& sprite, float squaredScale, bool waitsForPages) {
    // Levels go from the largest to the smallest. The search starts at the smallest and stops at
    // the first that is large enough, or at the largest.
    size_t index = sprite.levels.size() - 1;
    float least = squaredScale * LeastSharpness * LeastSharpness;
    // At a scale of 1.2 the need would be 1.08, but is cut to 1, so the level of scale 1 will do.
    // At 1.3 it is 1.17, and a larger level is taken if there is one.
    if (squaredScale <= DoubleFrom * DoubleFrom) least = std::min(least, 1.f);
    while (index > 0 && sprite.levels[index].scale * sprite.levels[index].scale < least) --index;
    const Sprite::Level& wanted = sprite.levels[index];
    return waitsForPages || IsReady(wanted) ? wanted : StandIn(sprite, wanted);
}

// Shares count from the upper left corner, as a texture's pixels do.
Rect PartOfPlace(const Rect& place, const Rect& shares) {
    // At a share of 1 the edge itself is taken, since the sum could miss it by a rounding error.
    const auto x = [&](float share) { return share == 1 ? place.max.x : place.min.x + place.Width() * share; };
    // Places have y upwards and shares downwards: in a place from 0 to 10, a share of 0.25 lies at
    // 7.5.
    const auto y = [&](float share) { return share == 1 ? place.min.y : place.max.y - place.Height() * share; };
    return {{x(shares.min.x), y(shares.max.y)}, {x(shares.max.x), y(shares.min.y)}};
}

Rect PartOfTexels(const Rect& texels, const Rect& shares) {
    return {texels.min + texels.Size() * shares.min, texels.min + texels.Size() * shares.max};
}

Rect SharesOf(const Rect& whole, const Rect& part) {
    const auto share = [&whole](Vector2 p) {
        // From 2 to 4 in a whole from 0 to 8 gives 0.25 to 0.5. The whole must have a width and a
        // height.
        return Vector2{(p.x - whole.min.x) / whole.Width(), (p.y - whole.min.y) / whole.Height()};
    };
    return {share(part.min), share(part.max)};
}

// Takes the tint at the corners of the part, so that neighbouring parts carry on one gradient.
Tint PartOfTint(const Tint& tint, const Rect& shares) { return {tint.At(shares.min), tint.At(shares.max), tint.isSideways}; }

// One axis of a sliced sprite, or of its place.
struct Axis {
    float length, firstBorder, lastBorder;

    // A length of 100 with borders of 20 is cut at 0, 0.2, 0.8 and 1.
    std::array<float, 4> Cuts() const { return {0, firstBorder / length, 1 - lastBorder / length, 1}; }
};

// Where one axis is cut, as shares of the sprite and of its place.
struct Cuts {
    std::array<float, 4> inSprite, inPlace;

    Cuts(const Axis& sprite, Axis place) : inSprite(sprite.Cuts()) {
        // Where the borders don't fit, they shrink in proportion and the middle vanishes: two of
        // 20 in a place of 30 are cut at 0.5 and get 15 each.
        place.length = std::max(place.length, place.firstBorder + place.lastBorder);
        inPlace = place.Cuts();
    }
};
}  // namespace

void Batch::Begin(Vector2 screenSize) {
    ++m_Begins;
    m_Screen = {{}, screenSize};
    background = Color::Black();
    m_Quads.clear();
    m_Runs.clear();
    m_Clips.clear();
    m_Edges.clear();
}

void Batch::SetView(const Matrix& worldToPixels) {
    m_View = {worldToPixels.right.XY(), worldToPixels.up.XY(), worldToPixels.origin.XY()};
    // Until SetPlacement is called, places are in world units.
    m_Placement = m_View;
}

void Batch::SetPlacement(const Matrix& localToWorld) {
    // Built on the view and not on the last placement, so calls don't pile up. The axes are turned
    // as directions, without the view's offset.
    m_Placement = {m_View.Direction(localToWorld.right.XY()), m_View.Direction(localToWorld.up.XY()),
                   m_View.Point(localToWorld.origin.XY())};
}

float Batch::PixelsPerUnit() const {
    // The longer axis counts, so that a place stretched one way still gets enough detail.
    return std::sqrt(std::max(m_Placement.right.Dot(m_Placement.right), m_Placement.up.Dot(m_Placement.up)));
}

bool Batch::IsVisible(const Rect& place) const {
    const Rect& visible = VisiblePixels();
    // Tests the box around the place, so a turned one may pass though just a corner of its box
    // touches the screen.
    return visible.Width() > 0 && visible.Height() > 0 && PixelBounds(place).Overlaps(visible);
}

void Batch::AddSprite(const Sprite& sprite, const Rect& place, const Tint& tint) {
    const auto& pieces = LevelFor(sprite, SquaredScale(place, sprite.size), waitsForPages).pieces;
    if (pieces.size() > 1) return AddPartOfSprite(sprite, {{0, 0}, {1, 1}}, place, tint);
    AddRect(place, tint, pieces[0].texture.get(), pieces[0].texels);
}

void Batch::AddPartOfSprite(const Sprite& sprite, const Rect& shares, const Rect& place, const Tint& tint) {
    // The place shows only the shares, so the scale is measured on that part: half of a sprite in
    // the same place is enlarged twice as much.
    for (const Sprite::Piece& piece : LevelFor(sprite, SquaredScale(place, sprite.size * shares.Size()), waitsForPages).pieces) {
        const Rect common = Intersection(piece.covers, shares);
        // Skips pieces that merely touch the part, and keeps the divisions below from a width or
        // height of 0.
        if (common.Width() <= 0 || common.Height() <= 0) continue;
        // If the right half is shown and a piece covers 0.5 to 0.75 of the sprite's width, the
        // piece fills the left half of the place.
        const Rect inPlace = SharesOf(shares, common), part = PartOfPlace(place, inPlace);
        if (!IsVisible(part)) continue;
        AddRect(part, PartOfTint(tint, inPlace), piece.texture.get(), PartOfTexels(piece.texels, SharesOf(piece.covers, common)));
    }
}

void Batch::AddSliced(const Sprite& sprite, const Rect& place, const Tint& tint, const Slicing& slicing) {
    if (!sprite.IsSliced()) return AddSprite(sprite, place, tint);
    // In the sprite's pixels, like the borders. A mirrored place has a negative size, hence the
    // absolute values.
    const Vector2 room = Vector2{std::abs(place.Width()), std::abs(place.Height())} / slicing.unitsPerPixel;
    if (!(room.x > 0 && room.y > 0)) return;

    const Sprite::Border& own = sprite.border;
    Sprite::Border drawn = own;
    float borderScale = 1;
    if (slicing.corner) {
        // At most half the shorter side, so that opposite corners can meet but not overlap.
        const float corner = Clamp(*slicing.corner, 0.f, std::min(room.x, room.y) / 2);
        drawn = {corner, corner, corner, corner};
        if (corner > 0) borderScale = corner / std::max(own.left, own.top);  // small corners need a small level to be smooth
    }
    const Cuts x({sprite.size.x, own.left, own.right}, {room.x, drawn.left, drawn.right});
    const Cuts y({sprite.size.y, own.top, own.bottom}, {room.y, drawn.top, drawn.bottom});
    const float scale = PixelsPerUnit() * slicing.unitsPerPixel * borderScale;
    const Sprite::Piece& piece = LevelFor(sprite, scale * scale, waitsForPages).pieces[0];

    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect to{{x.inPlace[column], y.inPlace[row]}, {x.inPlace[column + 1], y.inPlace[row + 1]}};
            const Rect from{{x.inSprite[column], y.inSprite[row]}, {x.inSprite[column + 1], y.inSprite[row + 1]}};
            // Empty where a border is 0 or the middle has vanished.
            if (to.Width() <= 0 || to.Height() <= 0) continue;
            AddRect(PartOfPlace(place, to), PartOfTint(tint, to), piece.texture.get(), PartOfTexels(piece.texels, from));
        }
    }
}

void Batch::AddRect(const Rect& place, const Tint& tint) { AddRect(place, tint, nullptr, {}); }

void Batch::AddRect(const Rect& place, const Tint& tint, const Texture& texture, const Rect& texels) {
    AddRect(place, tint, &texture, texels);
}

void Batch::AddRect(const Rect& place, const Tint& tint, const Texture* texture, const Rect& texels) {
    const Rgba from = Rgba::Premultiplied(tint.from), to = tint.to == tint.from ? from : Rgba::Premultiplied(tint.to);
    // Dropped only if both ends are transparent; with one of them visible there is still a
    // gradient to draw.
    if (from.a == 0 && to.a == 0) return;
    // Clockwise from the upper left. The colours follow the same order: `from` is the upper edge,
    // or the left one if the tint is sideways.
    AddQuad({{{place.min.x, place.max.y}, place.max, {place.max.x, place.min.y}, place.min}},
            {from, tint.isSideways ? to : from, to, tint.isSideways ? from : to}, texture, texels);
}

void Batch::AddQuad(const std::array<Vector2, 4>& corners, const std::array<Rgba, 4>& colors, const Texture* texture,
                    const Rect& texels) {
    const Vector2 share = texture ? Vector2{1.f / texture->Width(), 1.f / texture->Height()} : Vector2();
    const Vector2 first = texels.min * share, last = texels.max * share;
    const Quad quad{{{m_Placement.Point(corners[0]), colors[0], first},
                     {m_Placement.Point(corners[1]), colors[1], {last.x, first.y}},
                     {m_Placement.Point(corners[2]), colors[2], last},
                     {m_Placement.Point(corners[3]), colors[3], {first.x, last.y}}}};
    if (m_Clips.empty()) return Append(texture, quad);
    AddClipped(texture, quad);
}

void Batch::Append(const Texture* texture, const Quad& quad) {
    // Only the last run can grow, which keeps the drawing order where quads overlap: textures A,
    // A, B, A make three runs.
    if (m_Runs.empty() || m_Runs.back().texture != texture) m_Runs.push_back({texture, static_cast<uint32_t>(m_Quads.size()), 0});
    ++m_Runs.back().count;
    m_Quads.push_back(quad);
}

void Batch::KeepFirst(size_t quadCount) {
    m_Quads.resize(std::min(quadCount, m_Quads.size()));
    while (!m_Runs.empty() && m_Runs.back().first >= m_Quads.size()) m_Runs.pop_back();
    // With runs of 3 and 4 quads, keeping 5 leaves 2 in the second run; keeping 3 removes it in
    // the loop above.
    if (!m_Runs.empty()) m_Runs.back().count = static_cast<uint32_t>(m_Quads.size()) - m_Runs.back().first;
}

float Batch::SquaredScale(const Rect& place, Vector2 spritePixels) const {
    const Vector2 across = m_Placement.right * (place.Width() / spritePixels.x),
                  along = m_Placement.up * (place.Height() / spritePixels.y);
    // Left squared, as LevelFor compares squares. The sign of a mirrored side drops out as well.
    return std::max(across.Dot(across), along.Dot(along));
}

Rect Batch::PixelBounds(const Rect& place) const {
    return AroundSides(m_Placement.Point(place.Center()), m_Placement.right * place.Width(), m_Placement.up * place.Height());
}
