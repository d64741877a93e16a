/*
 * Moves an object to a pose while touching only what differs, and finds the pose between a step's
 * two ends at which a frame draws a body.
 */
#include "engine/physics/pose.h"

namespace {
constexpr float LongestWay = 2;        // in one step; anything longer is a leap to another place
constexpr float SmallestTurn = 1e-6f;  // radians
}  // namespace

void Pose::ApplyTo(Object& object) const {
    const Pose now = Of(object);
    const float sine = now.up.x * up.y - now.up.y * up.x;
    const float turn = sine == 0 ? 0 : std::atan2(sine, now.up.Dot(up));
    if (position != now.position) object.SetPositionXY(position);
    if (std::abs(turn) < SmallestTurn) return;
    object.SetRotation((Quaternion::AboutZ(turn * RadiansToDegrees) * object.Rotation()).Normalized());
}

std::optional<Pose> StepWay::PoseToDraw(const Object& object) const {
    if (!m_From || *m_From == m_To || (m_To.position - m_From->position).Length() > LongestWay) return std::nullopt;
    const Pose now = Pose::Of(object);
    if (now.position != m_To.position) return std::nullopt;
    // How far game time has run past the last counted step: a quarter of a step past it gives
    // 0.25, so the picture stands a quarter of the way from m_From to m_To.
    const float share = static_cast<float>(Time::GameUnits() - Time::StepCount() * Time::StepUnits) / Time::StepUnits;
    const bool turnsSteadily = now.up == m_To.up && m_From->up.Dot(m_To.up) > 0;
    return Pose{Lerp(m_From->position, m_To.position, share), turnsSteadily ? Lerp(m_From->up, m_To.up, share) : now.up};
}
