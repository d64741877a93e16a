/*
 * Scales a slot or block up and down to draw the eye. Play starts a strong pulse that OnFrame
 * fades out, after which the component switches itself off. Pulse is a short, separate routine
 * that the slot runs.
 */
#include "game/puzzle/pieces/snap_guide_controller.h"

#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/snap_helpers.h"

COMPONENT(SnapGuideController, Component, duration, maxPulseScale, rate, arrow, Play)

namespace {
constexpr float Faded = 0.05f;
constexpr float CalmTime = 0.2f, CalmRate = 20, CalmSize = 1 / 3.f;  // seconds, radians a second, share of its size

bool IsOneByOne() { return PuzzleBaseController::Instance() && PuzzleBaseController::Instance()->IsOneByOneModeActivated(); }
}  // namespace

void SnapGuideController::Play() {
    m_Magnitude = maxPulseScale;
    SetOn(true);
}

void SnapGuideController::OnFrame() {
    if (m_Magnitude <= Faded) {
        m_Magnitude = 0;
        Owner().SetLocalScale(m_DefaultScale);
        return SetOn(false);
    }
    // At a magnitude of 2 the size swings between 0 and twice the default. Each frame takes off
    // 2.5 percent, 2 to 1.95 and so on, so Faded is reached after about 146 frames, whatever their
    // length.
    Owner().SetLocalScale(m_DefaultScale * (1 + m_Magnitude / 2 * std::sin(Time::StepTime() * rate)));
    m_Magnitude = Lerp(m_Magnitude, 0.f, duration);
}

Routine SnapGuideController::Pulse(Ref<SnapController> slot) {
    for (float time = 0; time < CalmTime && !slot->NoteAnswerConfirmed() && IsOneByOne();) {
        time += Time::Delta();
        const float size = m_DefaultScale.x * (1 + std::sin(time * CalmRate) * CalmSize);
        Owner().SetLocalScale({size, size, 1});
        co_await Frame();
    }
    // Also reached when the answer is confirmed or the mode ends early, so no odd size remains.
    Owner().SetLocalScale(m_DefaultScale);
}

void SnapGuideController::ShowArrow() {
    Object& slot = *Owner().Parent();
    // A OneNoteEffect below the slot means that it is marked already.
    if (arrow && !slot.GetInChildren<OneNoteEffect>()) Instantiate(*arrow, {.parent = &slot});
}
