#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/drawing/texture.h"

class Sprite;

// One colour, or two that run from top to bottom or from left to right.
struct Tint {
    Color from, to;
    bool isSideways = false;

    Tint(Color color = {}) : from(color), to(color) {}
    Tint(Color from, Color to, bool isSideways = false) : from(from), to(to), isSideways(isSideways) {}

    Tint operator*(Color by) const { return {from * by, to * by, isSideways}; }
    Color At(Vector2 share) const { return Lerp(from, to, isSideways ? share.x : share.y); }  // from the upper left
};

// How a sprite with borders is stretched.
struct Slicing {
    float unitsPerPixel = 1;      // how large a pixel of its borders is drawn
    std::optional<float> corner;  // all four borders at so many pixels instead of their own; 0 leaves only the middle
};

// Radii of a clip's corners.
struct Corners {
    float upper = 0, lower = 0;
};

// A corner of a triangle, as the graphics card takes it.
struct Vertex {
    Vector2 position;  // in pixels, from the screen's upper left corner
    Rgba color;
    Vector2 uv;

    bool operator==(const Vertex&) const = default;
};

// The triangles of one picture, in the order in which they are painted. Everything that is seen writes itself into it:
//     batch.SetPlacement(Owner().WorldMatrix());  batch.AddSprite(*sprite, sprite->Place(), color);
// It knows no graphics card, and keeps its memory from frame to frame. Textures must outlive the frame.
class Batch {
public:
    using Quad = std::array<Vertex, 4>;  // two triangles: 0 1 2 and 0 2 3
    struct Run {
        const Texture* texture;
        uint32_t first, count;  // quads
    };

    // ---- For renderers. Places are in the units of the last SetPlacement, y up.
    void SetPlacement(const Matrix& localToWorld);
    float PixelsPerUnit() const;              // on the screen, for one of those units along its longer axis
    bool IsVisible(const Rect& place) const;  // false where all of it lies outside the screen or a clip

    // Stretches all of the sprite over the place, from the size level that fits. A place from right to left mirrors it.
    void AddSprite(const Sprite& sprite, const Rect& place, const Tint& tint);
    // Only these shares of it, which count from its upper left corner.
    void AddPartOfSprite(const Sprite& sprite, const Rect& shares, const Rect& place, const Tint& tint);
    // All of it, but its borders keep their size; they shrink only where the place is too small for them.
    void AddSliced(const Sprite& sprite, const Rect& place, const Tint& tint, const Slicing& slicing);
    void AddRect(const Rect& place, const Tint& tint);
    // `texels` count in the texture's pixels from its upper left corner.
    void AddRect(const Rect& place, const Tint& tint, const Texture& texture, const Rect& texels);
    // Corners and their colours: upper left, upper right, lower right, lower left. With no texture, plain colour.
    void AddQuad(const std::array<Vector2, 4>& corners, const std::array<Rgba, 4>& colors, const Texture* texture = nullptr,
                 const Rect& texels = {});

    // What is added up to the matching PopClip is cut to this place, however it is turned. Clips nest, and break no run.
    void PushClip(const Rect& place, Corners corners = {});
    void PopClip();

    // ---- For the frame
    bool waitsForPages = true;  // else a sprite shows in another size while the right one is being read
    bool takesAll = false;      // also the renderers that are out of sight
    Color background = Color::Black();

    void Begin(Vector2 screenSize);
    uint64_t Begins() const { return m_Begins; }  // tells one picture from the next
    void SetView(const Matrix& worldToPixels);    // pixels from the upper left corner
    Vector2 ScreenSize() const { return m_Screen.max; }
    std::span<const Quad> Quads() const { return m_Quads; }
    std::span<const Run> Runs() const { return m_Runs; }
    void Append(const Texture* texture, const Quad& quad);  // in pixels, past all clips
    void KeepFirst(size_t quadCount);

private:
    struct Flat {
        Vector2 right{1, 0}, up{0, 1}, origin;
        Vector2 Direction(Vector2 v) const { return right * v.x + up * v.y; }
        Vector2 Point(Vector2 p) const { return Direction(p) + origin; }
    };
    struct Edge {
        Vector2 inwards;
        float offset;
        float Depth(Vector2 point) const { return inwards.Dot(point) + offset; }  // pixels inside
    };
    struct Clip {
        size_t firstEdge, edgeCount;
        bool isSoft;  // its rim fades over one pixel, or a curve would show steps
        Rect bounds;  // in pixels, within those of the outer clips
    };
    struct Polygon;

    float SquaredScale(const Rect& place, Vector2 spritePixels) const;
    Rect PixelBounds(const Rect& place) const;
    const Rect& VisiblePixels() const { return m_Clips.empty() ? m_Screen : m_Clips.back().bounds; }
    void AddRect(const Rect& place, const Tint& tint, const Texture* texture, const Rect& texels);
    void AddClipped(const Texture* texture, const Quad& quad);
    std::span<const Edge> EdgesOf(const Clip& clip) const { return std::span(m_Edges).subspan(clip.firstEdge, clip.edgeCount); }
    void CutRim(const Texture* texture, const Polygon& polygon, size_t clipCount);
    void Cut(const Texture* texture, const Polygon& polygon, size_t clipCount);

    uint64_t m_Begins = 0;
    Rect m_Screen;
    Flat m_View, m_Placement;
    std::vector<Quad> m_Quads;
    std::vector<Run> m_Runs;
    std::vector<Clip> m_Clips;
    std::vector<Edge> m_Edges;
};
