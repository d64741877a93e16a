#pragma once

#include <optional>

#include "engine/objects/object.h"

// What physics sees of an object's placement.
struct Pose {
    Vector2 position;
    Vector2 up{0, 1};  // the direction of its own y axis, of any length

    static Pose Of(const Object& object) { return {object.Position().XY(), object.WorldMatrix().up.XY()}; }
    bool operator==(const Pose&) const = default;

    float Radians() const { return std::atan2(-up.x, up.y); }
    void ApplyTo(Object& object) const;  // keeps z, and a turn about y that mirrors it
};

// The way that a body went in the last step, by the solver or led by position. Pictures show it along that way.
class StepWay {
public:
    void Begin(const Object& object) { m_From = m_To = Pose::Of(object); }
    void End(const Object& object) { m_To = Pose::Of(object); }
    // None where it stood still, leapt, or was placed by a frame since: what frames move is smooth already.
    std::optional<Pose> PoseToDraw(const Object& object) const;

private:
    std::optional<Pose> m_From;
    Pose m_To;
};
