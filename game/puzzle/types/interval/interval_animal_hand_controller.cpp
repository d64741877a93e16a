/*
 * Swings a hand to a clap position and back, with the arm stretched after it. OnCreate keeps the
 * rest pose, from which Pose blends, so a swing that Play cuts short starts again from rest.
 */
#include "game/puzzle/types/interval/interval_animal_hand_controller.h"

COMPONENT(IntervalAnimalHandController, Component, note, clapTogetherPosition, clapSeparatelyPosition, clapDuration, arm,
          armLength, ringAngle)

void IntervalAnimalHandController::OnCreate() {
    m_StartPosition = Owner().LocalPosition().XY();
    m_StartAngle = Owner().LocalAngle();
    Pose(m_StartPosition, 0);
}

void IntervalAnimalHandController::Play(bool together) {
    StopRoutines();
    Shake(together);
}

Routine IntervalAnimalHandController::Shake(bool isTogether) {
    const Vector2 target = isTogether ? clapTogetherPosition : clapSeparatelyPosition;
    for (float time = 0; time < clapDuration; time += Time::Delta()) {
        // Rises to 1 at half time and falls back: with 0.25 s, the hand is at the target after
        // 0.125 s.
        Pose(target, PingPong(2 * time / clapDuration, 1));
        co_await Frame();
    }
    // The last frame can fall short of the end, so the rest pose is set exactly.
    Pose(target, 0);
}

void IntervalAnimalHandController::Pose(Vector2 target, float share) {
    const Vector2 place = Lerp(m_StartPosition, target, share);
    Owner().SetLocalPositionXY(place);
    Owner().SetLocalAngle(m_StartAngle + ringAngle * share);
    if (!arm) return;

    const Vector2 reach = place - arm->LocalPosition().XY();
    // Zero degrees is straight down: a reach of (0, -1) gives 0, one of (1, 0) gives 90. armLength
    // must not be zero.
    arm->SetLocalAngle(std::atan2(reach.x, -reach.y) * RadiansToDegrees);
    arm->SetLocalScale({1, reach.Length() / armLength, 1});
}
