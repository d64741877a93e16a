#pragma once

#include <vector>

#include "engine/data/reflection.h"

enum class ECurveEnd { Hold, Loop, PingPong };

struct CurveKey {
    float time = 0, value = 0;
    float slopeIn = 0, slopeOut = 0;  // an infinite one makes a step: the value jumps at the later key

    bool operator==(const CurveKey&) const = default;
};

// A value over time, cubic between its keys and never clamped. Without keys it is the line from 0 to 1.
// In data: a number, an easing, the name of a file in content/curves/, or keys; see content/animations/README.md.
class Curve {
public:
    std::vector<CurveKey> keys;  // rising in time
    ECurveEnd before = ECurveEnd::Hold, after = ECurveEnd::Hold;

    Curve() = default;
    Curve(std::initializer_list<CurveKey> someKeys) : keys(someKeys) {}
    static Curve Constant(float value) { return {CurveKey{0, value}}; }
    static Curve Line(float fromValue, float toValue);  // over 0 to 1
    static Curve Named(std::string_view name);          // an easing or a file; an unknown name is a fault

    // A time that isn't finite, as t / d with a duration of 0, reads as finished.
    float Evaluate(float time) const;
    bool IsEmpty() const { return keys.empty(); }
    float EndTime() const { return keys.empty() ? 1 : keys.back().time; }
    void AddKey(CurveKey key);  // in its place; replaces one of the same time

    bool operator==(const Curve&) const = default;
    void ReadFrom(Json json, Reading& reading);

private:
    void ReadName(std::string_view name, Reading& reading);
    void ReadKey(Json json, Reading& reading);
    bool EaseTo(CurveKey key, std::string_view easing);
};
