// Clips are cut out of the triangles: so they may be turned or round, and the card needs no change of state for them.

#include "engine/drawing/batch.h"

#include "engine/drawing/bounds.h"

namespace {
constexpr int MostEdgesOfACorner = 16;
constexpr float RimWidth = 1;  // pixels

Rgba Mix(Rgba from, Rgba to, float share) {
    const auto mix = [share](uint8_t a, uint8_t b) { return static_cast<uint8_t>(Lerp<float>(a, b, Rgba::Share(share)) + 0.5f); };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}
}  // namespace

// Convex, as the quads are.
struct Batch::Polygon {
    // Cutting a convex polygon by an edge adds at most one corner, so a quad cut by a clip with 64
    // edges has at most 68. The rest is room for strips and nested clips.
    static constexpr size_t Capacity = 4 * MostEdgesOfACorner + 16;

    std::array<Vertex, Capacity> corners;
    size_t count = 0;

    // Keeps what lies at least so deep inside the edge.
    void Trim(const Edge& edge, float depth = 0) {
        std::array<float, Capacity> depths;
        bool isWhole = true;
        for (size_t index = 0; index < count; ++index)
            isWhole &= (depths[index] = edge.Depth(corners[index].position) - depth) >= 0;
        if (isWhole) return;

        Polygon kept;
        for (size_t index = 0; index < count && kept.count + 2 <= Capacity; ++index) {
            const size_t next = (index + 1) % count;
            if (depths[index] >= 0) kept.corners[kept.count++] = corners[index];
            if ((depths[index] >= 0) == (depths[next] >= 0)) continue;
            // Always from the inner corner, so that two quads with a common side get the very same point on it.
            const auto [in, out] = depths[index] >= 0 ? std::pair(index, next) : std::pair(next, index);
            // The inner depth is at least 0 and the outer one below 0, so the divisor is positive.
            // Depths of 3 and -1 give 3 / 4: the new corner lies three quarters of the way out.
            const float share = depths[in] / (depths[in] - depths[out]);
            const Vector2 uv = Lerp(corners[in].uv, corners[out].uv, share);
            kept.corners[kept.count++] = {Lerp(corners[in].position, corners[out].position, share),
                                          Mix(corners[in].color, corners[out].color, share),
                                          {Rgba::Share(uv.x), Rgba::Share(uv.y)}};
        }
        count = kept.count;
        std::copy_n(kept.corners.begin(), count, corners.begin());
    }
};

void Batch::PushClip(const Rect& place, Corners corners) {
    const Vector2 half{std::abs(place.Width()) / 2, std::abs(place.Height()) / 2};
    // Negative where the placement mirrors, as y up does when it becomes y down on the screen. The
    // sign tells below which side of an edge is the inner one.
    const float turn = m_Placement.right.x * m_Placement.up.y - m_Placement.right.y * m_Placement.up.x;
    Clip clip{m_Edges.size(), 0, corners.upper > 0 || corners.lower > 0, Intersection(PixelBounds(place), VisiblePixels())};
    // Written as a negation so that NaN counts as empty too. With empty bounds AddClipped returns
    // before it looks at the edges, which may have no direction then.
    if (!(half.x * half.y * std::abs(turn) > 0)) clip.bounds = {};

    // Around the corners, counter-clockwise from the upper right: the side before each, then the tangents of its arc.
    Vector2 side{1, 0};
    for (const float wanted : {corners.upper, corners.upper, corners.lower, corners.lower}) {
        const Vector2 nextSide{-side.y, side.x};
        const float radius = Clamp(wanted, 0.f, std::min(half.x, half.y));
        const Vector2 center = place.Center() + (half - Vector2{radius, radius}) * (side + nextSide);
        // A radius of 16 pixels gives 4 * 1.3 = 5.2, so 5 edges. A radius of 0 gives 1, the plain
        // side of a square corner.
        const int edges = Clamp(RoundToInt(std::sqrt(radius * PixelsPerUnit()) * 1.3f), 1, MostEdgesOfACorner);
        for (int index = 0; index < edges; ++index) {
            const float angle = Pi / 2 * index / edges;
            const Vector2 outwards = side * std::cos(angle) + nextSide * std::sin(angle);
            // The tangent is transformed and the normal taken from it afterwards: under uneven
            // scaling a transformed normal would no longer be at right angles to its edge.
            const Vector2 along = m_Placement.Direction({-outwards.y, outwards.x}).Normalized();
            const Vector2 inwards = Vector2{-along.y, along.x} * (turn < 0 ? -1 : 1);
            const float outset = clip.isSoft ? RimWidth / 2 : 0;
            // This offset makes the depth at the point equal to the outset. A soft rim so runs
            // from half a pixel outside the shape to half a pixel inside it.
            m_Edges.push_back({inwards, outset - inwards.Dot(m_Placement.Point(center + outwards * radius))});
        }
        side = nextSide;
    }
    clip.edgeCount = m_Edges.size() - clip.firstEdge;
    m_Clips.push_back(clip);
}

void Batch::PopClip() {
    if (m_Clips.empty()) return;
    // All clips share one stack of edges, and the last clip's are at its end.
    m_Edges.resize(m_Clips.back().firstEdge);
    m_Clips.pop_back();
}

void Batch::AddClipped(const Texture* texture, const Quad& quad) {
    if (const Rect& visible = VisiblePixels(); visible.Width() <= 0 || visible.Height() <= 0) return;
    bool isWhole = true;
    // The edges of all clips are tested together: a quad wholly outside one of them can't be seen,
    // and one that is a rim's width inside each needs no cutting. Without clips the loop is empty
    // and the quad passes whole.
    for (const Edge& edge : m_Edges) {
        const auto [least, most] = std::minmax({edge.Depth(quad[0].position), edge.Depth(quad[1].position),
                                                edge.Depth(quad[2].position), edge.Depth(quad[3].position)});
        if (most <= 0) return;
        isWhole &= least >= RimWidth;
    }
    if (isWhole) return Append(texture, quad);
    Cut(texture, {{quad[0], quad[1], quad[2], quad[3]}, quad.size()}, m_Clips.size());
}

// By the first so many clips.
void Batch::Cut(const Texture* texture, const Polygon& polygon, size_t clipCount) {
    if (polygon.count < 3) return;
    if (clipCount == 0) {
        const auto& corners = polygon.corners;
        // A fan around corner 0, two triangles to a quad. Five corners give 0 1 2 3 and 0 3 4 4,
        // where the repeated corner leaves the last triangle without area.
        for (size_t next = 1; next + 1 < polygon.count; next += 2) {
            Append(texture, {corners[0], corners[next], corners[next + 1], corners[std::min(next + 2, polygon.count - 1)]});
        }
        return;
    }
    const Clip& clip = m_Clips[clipCount - 1];
    // A copy, since CutRim needs the polygon uncut. The recursion runs from the innermost clip
    // outwards, so each piece still meets all outer clips.
    Polygon inner = polygon;
    for (const Edge& edge : EdgesOf(clip)) inner.Trim(edge, clip.isSoft ? RimWidth : 0);
    Cut(texture, inner, clipCount - 1);
    if (clip.isSoft) CutRim(texture, polygon, clipCount);
}

// Each edge fades the strip that is nearer to it than to its neighbours.
void Batch::CutRim(const Texture* texture, const Polygon& polygon, size_t clipCount) {
    const std::span<const Edge> edges = EdgesOf(m_Clips[clipCount - 1]);
    Polygon strip;
    for (size_t index = 0; index < edges.size(); ++index) {
        const Edge& edge = edges[index];
        std::copy_n(polygon.corners.begin(), strip.count = polygon.count, strip.corners.begin());
        // The edge turned round and shifted: its depth is 1 minus the old one, so this keeps what
        // is at most a rim's width deep.
        strip.Trim({-edge.inwards, RimWidth - edge.offset});
        strip.Trim(edge);
        for (const size_t neighbour : {index + edges.size() - 1, index + 1}) {
            const Edge& other = edges[neighbour % edges.size()];
            // Depth here is the neighbour's minus this edge's, so what stays is nearer to this
            // edge. The normal isn't of length 1, but Trim needs only the signs and ratios of
            // depths.
            strip.Trim({other.inwards - edge.inwards, other.offset - edge.offset});
        }
        for (Vertex& corner : std::span(strip.corners).first(strip.count)) {
            corner.color = Mix({}, corner.color, edge.Depth(corner.position) / RimWidth);
        }
        Cut(texture, strip, clipCount - 1);
    }
}
