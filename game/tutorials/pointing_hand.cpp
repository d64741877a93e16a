/*
 * Repeats a drag from note to slot until the note is taken, looking its targets up by name in each
 * round. The note's controller watches the grab state every frame and sends changes upwards; a
 * touch lets the current round run out, and a release starts the loop again after a delay.
 */
#include "game/tutorials/pointing_hand.h"

#include "game/puzzle/pieces/grabbable.h"
#include "game/tutorials/hint_hand.h"

COMPONENT(TutorialPointingHandController, Component, pivotPointOffset, lerpCoefficient, OnNoteTouched, OnNoteReleased)
COMPONENT(TutorialNoteController, Component)

namespace {
constexpr std::string_view NoteName = "Note", SnapName = "Snap", IdleName = "Pointing Hand Idle Position";
constexpr float PressAngle = 30, RestTime = 3, DelayAfterDrop = 1;
constexpr int TurnFrames = 20;
}  // namespace

void TutorialPointingHandController::OnNoteReleased() {
    m_IsNoteTouched = false;
    PlayAgain();
}

Routine TutorialPointingHandController::PlayAgain() {
    co_await Seconds(DelayAfterDrop);
    PlayAnimation();
}

void TutorialPointingHandController::PlayAnimation() {
    // A note released before the round ends finds the loop still running, and that loop simply
    // goes on.
    if (!m_Animation.IsRunning()) m_Animation = Animate();
}

Routine TutorialPointingHandController::Animate() {
    while (!m_IsNoteTouched && Object::Find(NoteName) && Object::Find(SnapName) && Object::Find(IdleName)) {
        co_await MoveToTarget(NoteName);
        co_await TurnTo(PressAngle);
        co_await MoveToTarget(SnapName);
        co_await TurnTo(0);
        co_await MoveToTarget(IdleName);
        Owner().SendUpwards("OnHandReady");
        co_await Seconds(RestTime);
    }
}

Routine TutorialPointingHandController::MoveToTarget(std::string_view name) {
    const Ref<Object> target = Object::Find(name);
    // The position is read at each step, so the hand follows a target that moves.
    for (Glide glide{.share = lerpCoefficient}; target && !Glide::HasArrived(Owner(), target->Position() + pivotPointOffset);) {
        glide.Step(Owner(), target->Position() + pivotPointOffset);
        co_await Step();
    }
}

Routine TutorialPointingHandController::TurnTo(float angle) {
    for (int frame = 0; frame < TurnFrames; ++frame) {
        // A tenth of the remaining turn each frame leaves about 0.9^20 = 0.12 of it, some 3.6 of
        // 30 degrees.
        Owner().SetLocalRotation(Quaternion::Blend(Owner().LocalRotation(), Quaternion::AboutZ(angle), 0.1f));
        co_await EndOfFrame();
    }
}

void TutorialNoteController::OnFrame() {
    const Grabbable& grab = *Get<Grabbable>();
    // A note that goes from the grip into a slot still counts as grabbed, so no release is sent;
    // one that merely starts in a slot does not count.
    const bool isGrabbed = grab.grabbedBy || (m_IsGrabbed && grab.snappedTo);
    if (std::exchange(m_IsGrabbed, isGrabbed) != isGrabbed) Owner().SendUpwards(isGrabbed ? "OnNoteTouched" : "OnNoteReleased");
}
