/*
 * Does the geometry on traced outlines: what contains a point, what lies within a distance, and
 * where a line first crosses the rim. Finish has to run after each trace, since the tests rely on
 * its bounds, on its corner order and on its turning unusable shapes into Nothing. Cheap tests on
 * bounds come first, and only outlines that pass them and aren't both upright boxes go to Box2D's
 * distance function.
 */
#include "engine/physics/outline.h"

#include <box2d/b2_distance.h>

#include <array>

#include "engine/drawing/bounds.h"

namespace {
constexpr float SmallestExtent = 1e-4f;
constexpr float FarthestPlace = 1e9f;

float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

// A box closes back to its first corner, so four points make four edges, while a line of three
// points has two. Callers rule out Nothing beforehand, as without points the subtraction would
// wrap round.
size_t EdgeCount(const Outline& outline) { return outline.points.size() - (outline.kind == Outline::EKind::Box ? 0 : 1); }

std::pair<Vector2, Vector2> Edge(const Outline& outline, size_t index) {
    return {outline.points[index], outline.points[(index + 1) % outline.points.size()]};
}

// A box and a circle are one convex piece, a line has one for each edge.
size_t PieceCount(const Outline& outline) { return outline.kind == Outline::EKind::Line ? EdgeCount(outline) : 1; }

// The proxy keeps a pointer to the corners instead of copying them, so the array must live until
// the distance has been computed.
void SetPiece(b2DistanceProxy& proxy, std::array<b2Vec2, 4>& corners, const Outline& outline, size_t piece) {
    const size_t count = outline.kind == Outline::EKind::Line ? 2 : outline.points.size();
    for (size_t index = 0; index < count; ++index) {
        corners[index].Set(outline.points[piece + index].x, outline.points[piece + index].y);
    }
    proxy.Set(corners.data(), static_cast<int>(count), outline.radius);
}

float DistanceToEdge(Vector2 point, Vector2 a, Vector2 b) {
    const Vector2 along = b - a;
    return (Lerp(a, b, DivideOrZero((point - a).Dot(along), along.Dot(along))) - point).Length();
}

// Solves for the share of the way and the share of the edge at which both meet. From (0, 0) along
// (4, 0), the edge from (1, -1) to (1, 1) gives a slant of 8, a share of 2 / 8 = 0.25 and 4 / 8 =
// 0.5 on the edge.
std::optional<float> CrossingOfEdge(Vector2 from, Vector2 way, Vector2 a, Vector2 b) {
    const float slant = Cross(way, b - a);
    // Parallel lines have no single crossing, even if one lies on the other.
    if (slant == 0) return std::nullopt;
    const float share = Cross(a - from, b - a) / slant, onEdge = Cross(a - from, way) / slant;
    return share >= 0 && share <= 1 && onEdge >= 0 && onEdge <= 1 ? std::optional(share) : std::nullopt;
}

// Solves the quadratic equation for the distance to the centre being the radius. From (-3, 0)
// along (4, 0) with radius 1, rest is 144 - 128 = 16 and the first share (-4 + 12) / 16 = 0.5,
// which is the point (-1, 0).
std::optional<float> CrossingOfCircle(Vector2 fromCenter, Vector2 way, float radius) {
    const float square = way.Dot(way), half = fromCenter.Dot(way);
    const float rest = half * half - square * (fromCenter.Dot(fromCenter) - radius * radius);
    if (square == 0 || rest < 0) return std::nullopt;
    // The smaller root is the way in. From inside it is negative, and the second one, the way out,
    // counts.
    for (const float root : {-std::sqrt(rest), std::sqrt(rest)}) {
        if (const float share = (root - half) / square; share >= 0 && share <= 1) return share;
    }
    return std::nullopt;
}
}  // namespace

void Outline::Finish() {
    ++version;
    fillsBounds = false;
    bounds = points.empty() ? Rect{} : Rect{points[0], points[0]};
    for (const Vector2 point : points) {
        bounds = Including(bounds, point);
        if (!(std::abs(point.x) + std::abs(point.y) + radius < FarthestPlace)) kind = EKind::Nothing;  // also no number
    }
    bounds = Grown(bounds, radius);
    if (bounds.Width() + bounds.Height() < SmallestExtent) kind = EKind::Nothing;
    if (kind != EKind::Box) return;

    const Vector2 first = points[1] - points[0], second = points[3] - points[0];
    const float area = Cross(first, second);
    // The area divided by the longer side is the thickness, compared in squares to spare the root.
    // A box of 100 by 0.00001 has an area of 0.001, and 0.000001 is below 0.0001, so it becomes
    // nothing.
    if (area * area <= SmallestExtent * SmallestExtent * std::max(first.Dot(first), second.Dot(second))) kind = EKind::Nothing;
    // A unit square turned by 45 degrees has bounds of area 2 and fails; a quarter turn passes.
    fillsBounds = std::abs(area) > 0.9999f * bounds.Width() * bounds.Height();
    // Swapping two opposite corners reverses the direction, which Contains needs to be
    // counter-clockwise.
    if (area < 0) std::swap(points[1], points[3]);  // mirrored
}

bool Outline::Contains(Vector2 point) const {
    if (kind == EKind::Circle) return (point - points[0]).Length() <= radius;
    if (kind != EKind::Box || !bounds.Contains(point)) return false;
    for (size_t index = 0; index < points.size(); ++index) {
        // Negative means right of the edge, hence outside. A point on the rim counts as inside.
        if (const auto [a, b] = Edge(*this, index); Cross(b - a, point - a) < 0) return false;
    }
    return true;
}

bool Outline::IsWithin(float distance, Vector2 point) const {
    if (kind == EKind::Nothing || !Grown(bounds, distance).Contains(point)) return false;
    if (kind == EKind::Circle) return (point - points[0]).Length() <= radius + distance;
    for (size_t index = 0; index < EdgeCount(*this); ++index) {
        if (const auto [a, b] = Edge(*this, index); DistanceToEdge(point, a, b) <= distance) return true;
    }
    // A point deep within a box may be far from every edge.
    return Contains(point);
}

bool Outline::IsWithin(float distance, const Outline& other) const {
    if (kind == EKind::Nothing || other.kind == EKind::Nothing || !Grown(bounds, distance).Overlaps(other.bounds)) return false;
    // For two upright boxes the overlap of the bounds has already decided it.
    if (fillsBounds && other.fillsBounds) return true;

    b2DistanceInput input;
    // The points are in the world already, so neither side needs a transform.
    input.transformA.SetIdentity();
    input.transformB.SetIdentity();
    input.useRadii = true;
    std::array<b2Vec2, 4> corners, otherCorners;
    for (size_t piece = 0; piece < PieceCount(*this); ++piece) {
        SetPiece(input.proxyA, corners, *this, piece);
        for (size_t otherPiece = 0; otherPiece < PieceCount(other); ++otherPiece) {
            SetPiece(input.proxyB, otherCorners, other, otherPiece);
            // An empty cache makes each pair start afresh, not from the result of the one before.
            b2SimplexCache cache{};
            b2DistanceOutput output;
            b2Distance(&output, &cache, &input);
            if (output.distance <= distance + SmallestExtent) return true;
        }
    }
    return false;
}

std::optional<float> Outline::FirstCrossing(Vector2 from, Vector2 to) const {
    if (kind == EKind::Nothing) return std::nullopt;
    if (kind == EKind::Circle) return CrossingOfCircle(from - points[0], to - from, radius);
    std::optional<float> first;
    for (size_t index = 0; index < EdgeCount(*this); ++index) {
        const auto [a, b] = Edge(*this, index);
        if (const auto share = CrossingOfEdge(from, to - from, a, b); share && (!first || *share < *first)) first = share;
    }
    return first;
}
