/*
 * Builds, blends and reads back rotations as unit quaternions, in which q and -q are the same
 * rotation.
 */
#include "engine/data/math.h"

namespace {
float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

// Rounding noise just below 0 must read as 0, not as 360.
float FullTurnDegrees(double radians) {
    const auto degrees = static_cast<float>(radians * 180 / 3.141592653589793);
    // -30 becomes 330, while -0.00005 becomes 0.
    return degrees < -1e-4f ? degrees + 360 : std::max(0.f, degrees);
}
}  // namespace

Quaternion Quaternion::About(Vector3 axis, float degrees) {
    if (axis == Vector3{}) return {};
    // A quaternion holds half the angle: 90 degrees about z gives z = w = 0.7071.
    const float half = degrees * DegreesToRadians / 2;
    const Vector3 part = axis.Normalized() * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::FromAngles(Vector3 degrees) {
    if (degrees.x == 0 && degrees.y == 0) return AboutZ(degrees.z);
    return About({0, 1, 0}, degrees.y) * About({1, 0, 0}, degrees.x) * AboutZ(degrees.z);
}

Quaternion Quaternion::Blend(Quaternion from, Quaternion to, float share) {
    const float cosine = Dot(from, to);
    float b = Clamp01(share), a = 1 - b;
    // The sines are not divided by the sine of the whole angle, since Normalized takes out any
    // common factor. Nearly equal rotations keep the plain shares, because their sines come too
    // close to 0.
    if (std::abs(cosine) < 0.9995f) {
        const float angle = std::acos(std::abs(cosine));
        a = std::sin(a * angle);
        b = std::sin(b * angle);
    }
    // Flipping one sign takes the shorter of the two ways round.
    if (cosine < 0) b = -b;
    return Quaternion{from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b}.Normalized();
}

Vector3 Quaternion::Angles() const {
    const double X = x, Y = y, Z = z, W = w, sine = 2 * (W * X - Y * Z);
    if (std::abs(sine) > 0.999999) {  // straight up or down: y and z turn about the same axis
        return {sine > 0 ? 90.f : 270.f, FullTurnDegrees(std::atan2(2 * (W * Y - X * Z), 1 - 2 * (Y * Y + Z * Z))), 0};
    }
    return {FullTurnDegrees(std::asin(sine)), FullTurnDegrees(std::atan2(2 * (X * Z + W * Y), W * W + Z * Z - X * X - Y * Y)),
            FullTurnDegrees(std::atan2(2 * (X * Y + W * Z), W * W + Y * Y - X * X - Z * Z))};
}

float Quaternion::DegreesTo(Quaternion other) const {
    // Rounding can push the product just above 1, where acos gives NaN.
    return 2 * std::acos(std::min(1.f, std::abs(Dot(*this, other)))) * RadiansToDegrees;
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}
