#include "game/puzzle/pieces/puzzle_shuffle_spinner.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/particles/particle_system.h"

COMPONENT(PuzzleShuffleSpinner, TimedBehaviour, curveRotationSpeed, rotationSpeedMax, radiusFromHalfScreen, effectShuffleFinished)

void PuzzleShuffleSpinner::Apply() {
    // With the curve at 1 and a maximum of 1500, a frame of 0.02 s turns the ring by 30 degrees.
    Owner().Rotate({0, 0, curveRotationSpeed.Evaluate(m_Timer.Share()) * rotationSpeedMax * Time::Delta()});
}

void PuzzleShuffleSpinner::OnFinished() {
    if (!effectShuffleFinished) return;
    effectShuffleFinished->Owner().SetActive(true);
    effectShuffleFinished->Play();
}

void PuzzleShuffleSpinner::SetShuffleAreaRadius() {
    // The radius is a share of the camera's Size: 0.5 of a Size of 5 gives 2.5. The ring must have
    // a camera above it.
    m_CircleRadius = radiusFromHalfScreen * Owner().GetInParents<Camera>()->Size();
}

void PuzzleShuffleSpinner::Clear() {
    Deactivate();
    Owner().SetLocalRotation({});
    // Both indices run on until they are reset here, so the next shuffle starts at the bottom
    // again.
    m_ObjectCount = m_GatherIndex = m_ScatterIndex = 0;
}

Vector2 PuzzleShuffleSpinner::DirectionOf(int index) const {
    // With four objects, index 1 gives a quarter turn and so (1, 0), to the right. A count of 0
    // gives angle 0, straight down.
    const float angle = DivideOrZero(2 * Pi * static_cast<float>(index), static_cast<float>(m_ObjectCount));
    return {std::sin(angle), -std::cos(angle)};
}
