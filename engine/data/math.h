/*
 * Small value types and functions for positions, rotations, areas and colors. Points pass through
 * a Quaternion or a Matrix by multiplication or Point, and in a product the right-hand factor acts
 * first. Divisions that may meet a zero length go through DivideOrZero, so a zero vector
 * normalizes to itself instead of NaN. Comparisons with == are exact, with no allowance for
 * rounding.
 */
#pragma once

#include <algorithm>
#include <cmath>

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180;
inline constexpr float RadiansToDegrees = 180 / Pi;

// NaN fails both tests and comes back as NaN.
constexpr float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
// Unlike std::clamp it takes limits in the wrong order: the lower one is tested first.
template <class T>
constexpr T Clamp(T value, T lowest, T highest) {
    // Clamp(5, 10, 0) gives 10, and Clamp(12, 10, 0) passes the first test and gives 0.
    return value < lowest ? lowest : value > highest ? highest : value;
}
template <class T>
constexpr T LerpUnclamped(T from, T to, float share) {
    // A share outside 0 to 1 goes past the ends: from 10 to 20 by 1.5 is 25. At share 1 rounding
    // can leave a float slightly off the end value.
    return from + (to - from) * share;
}
template <class T>
constexpr T Lerp(T from, T to, float share) {
    return LerpUnclamped(from, to, Clamp01(share));
}
// The range may run downward: from 10 to 0, the value 4 gives -6 / -10 = 0.6. An empty range gives
// 0 instead of a division by zero.
constexpr float InverseLerp(float from, float to, float value) { return from == to ? 0 : Clamp01((value - from) / (to - from)); }
constexpr float DivideOrZero(float value, float by) { return by == 0 ? 0 : value / by; }
// Rounding down makes negative values wrap upward: Repeat(-1, 3) is -1 + 3 = 2. The clamp catches
// rounding errors at the ends, so the result can equal the length. The length has to be above 0.
inline float Repeat(float value, float length) { return Clamp(value - std::floor(value / length) * length, 0.f, length); }
// A triangle wave: PingPong(7, 5) repeats 7 within 10, is 2 away from 5, and gives 5 - 2 = 3.
inline float PingPong(float value, float length) { return length - std::abs(Repeat(value, 2 * length) - length); }
inline int RoundToInt(double value) { return static_cast<int>(std::lrint(value)); }  // halves to even

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(float by) const { return {x * by, y * by}; }
    constexpr Vector2 operator*(Vector2 by) const { return {x * by.x, y * by.y}; }
    constexpr Vector2 operator/(float by) const { return {x / by, y / by}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float by) { return *this = *this * by; }
    constexpr bool operator==(const Vector2&) const = default;

    constexpr float Dot(Vector2 o) const { return x * o.x + y * o.y; }
    float Length() const { return std::sqrt(Dot(*this)); }
    Vector2 Normalized() const { return *this * DivideOrZero(1, Length()); }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Not explicit, so a Vector2 can stand where a Vector3 is expected, with z at 0.
    constexpr Vector3(Vector2 xy, float z = 0) : x(xy.x), y(xy.y), z(z) {}

    constexpr Vector3 operator+(Vector3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(Vector3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(float by) const { return {x * by, y * by, z * by}; }
    constexpr Vector3 operator*(Vector3 by) const { return {x * by.x, y * by.y, z * by.z}; }
    constexpr Vector3 operator/(float by) const { return {x / by, y / by, z / by}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = *this + o; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float by) { return *this = *this * by; }
    constexpr bool operator==(const Vector3&) const = default;

    constexpr Vector2 XY() const { return {x, y}; }
    constexpr float Dot(Vector3 o) const { return x * o.x + y * o.y + z * o.z; }
    // The order of the factors sets the sign: x cross y is z, and y cross x is -z.
    constexpr Vector3 Cross(Vector3 o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    float Length() const { return std::sqrt(Dot(*this)); }
    Vector3 Normalized() const { return *this * DivideOrZero(1, Length()); }
};

inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }

// A rotation. Angles are degrees, counter-clockwise on the screen, applied about z, then x, then y.
struct Quaternion {
    // The default is no rotation. The methods that turn or invert expect a length of 1.
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion About(Vector3 axis, float degrees);
    static Quaternion AboutZ(float degrees) { return About({0, 0, 1}, degrees); }
    static Quaternion FromAngles(Vector3 degrees);
    static Quaternion Blend(Quaternion from, Quaternion to, float share);  // along the shortest arc

    // These need not be the angles given to FromAngles, only the same rotation: x comes back
    // within 90 degrees of level, so (100, 0, 0) reads as (80, 180, 180).
    Vector3 Angles() const;  // each from 0 to 360
    // From 0 to 180, whichever way round is shorter.
    float DegreesTo(Quaternion other) const;
    Quaternion Normalized() const;
    // Flipping the axis undoes the turn only at length 1; otherwise the product with the original
    // is scaled.
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    constexpr bool operator==(const Quaternion&) const = default;

    // Not commutative: a * b turns by b first and then by a, which is why FromAngles puts z last.
    constexpr Quaternion operator*(Quaternion o) const {
        return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
                w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
    }
    // Equals q * v * inverse of q with fewer multiplications. For 90 degrees about z and v = (1,
    // 0, 0), twice is (0, 1.414, 0), so the sum is (1, 0, 0) + (0, 1, 0) + (-1, 0, 0) = (0, 1, 0).
    constexpr Vector3 operator*(Vector3 v) const {
        const Vector3 axis{x, y, z}, twice = axis.Cross(v) * 2;
        return v + twice * w + axis.Cross(twice);
    }
};

// Where a space's three axes and its origin lie in another.
struct Matrix {
    Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}, origin;

    // Leaves out the origin, as a direction has no place. With an origin of (10, 0, 0) and the
    // default axes, (1, 2, 3) stays as it is, while Point gives (11, 2, 3).
    constexpr Vector3 Direction(Vector3 v) const { return right * v.x + up * v.y + forward * v.z; }
    constexpr Vector3 Point(Vector3 p) const { return Direction(p) + origin; }
    constexpr Matrix operator*(const Matrix& inner) const {
        // The inner axes are directions and the inner origin is a point, so only the latter picks
        // up this matrix's origin.
        return {Direction(inner.right), Direction(inner.up), Direction(inner.forward), Point(inner.origin)};
    }
};

struct Rect {
    // min must not exceed max on either axis, or Contains is false everywhere. Around keeps this
    // for sizes that aren't negative: center (5, 5) and size (4, 2) give (3, 4) to (7, 6).
    Vector2 min, max;

    static constexpr Rect Around(Vector2 center, Vector2 size) { return {center - size / 2, center + size / 2}; }

    constexpr Vector2 Size() const { return max - min; }
    constexpr Vector2 Center() const { return (min + max) / 2; }
    constexpr float Width() const { return max.x - min.x; }
    constexpr float Height() const { return max.y - min.y; }
    // All four edges belong to the rectangle, so a point on the border shared by two neighbors is
    // in both.
    constexpr bool Contains(Vector2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
    constexpr bool Overlaps(const Rect& o) const {
        // Touching counts: 0 to 1 and 1 to 2 overlap at 1.
        return min.x <= o.max.x && o.min.x <= max.x && min.y <= o.max.y && o.min.y <= max.y;
    }
    constexpr bool operator==(const Rect&) const = default;
};

// Not multiplied with its alpha. In data: "#rrggbb", "#rrggbbaa" or a list of three or four numbers.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color White() { return {}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    // The operators treat alpha like the other channels and clamp nothing: white plus white has an
    // alpha of 2, and halving a color also halves its alpha.
    constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr Color operator*(float by) const { return {r * by, g * by, b * by, a * by}; }
    constexpr bool operator==(const Color&) const = default;
};
