/*
 * Moves the parts of creatures, mostly with routines that each run on their own beside the others.
 * The head blinks and sways without end, while a grab starts the tracking of its eyes and the end
 * of the touch stops it through m_IsTracking. Tail and head turn by repeated partial blends
 * towards an angle, and the wing is turned directly on each frame.
 */
#include "game/puzzle/types/creatures/creature_visuals.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/ui/behaviours/random_looks.h"

COMPONENT(BearpantsHeadController, Component, eyes)
COMPONENT(BearpantsTailController, Component, minInterval, maxInterval)
COMPONENT(EyeLogic, Component, open, closed, blinkDurationFrames, blinkMinTime, blinkMaxTime)
COMPONENT(WingFlutter, Component, rate, upperBound, lowerBound)

namespace {
constexpr int OpenEye = 0, ClosedEye = 1, SquintingEye = 2;
constexpr int BlinkSteps = 5, SwaySteps = 100, WagSteps = 5, EyeReturnFrames = 3;
constexpr float SwayDegrees = 4, WagDegrees = 40, WagDecayDegrees = 5, WingTurnDegrees = 20;

// Covers a share of the angle still left, so the motion slows down near the target and does not
// quite arrive: with 0.5, 40 degrees become 20, 10, 5. Callers that need an exact end set the
// angle afterwards.
void TurnTowards(Object& object, float degrees, float share) {
    object.SetLocalRotation(Quaternion::Blend(object.LocalRotation(), Quaternion::AboutZ(degrees), share));
}
}  // namespace

// ---- The head

void BearpantsHeadController::OnCreate() {
    if (const auto input = PuzzleScreenInput::Instance()) {
        input->onInputGrab.Add(this, [this](Object* touch) { Track(touch); });
        input->onTouchUp.Add(this, [this](Object*) { m_IsTracking = false; });
    }
    Blink();
    Sway();
}

void BearpantsHeadController::Squint() { ShowEyesBriefly(SquintingEye); }

Routine BearpantsHeadController::Blink() {
    while (true) {
        co_await Seconds(Random::Float(2, 3));
        // Awaited, so that the next pause begins once the eyes have opened again.
        co_await ShowEyesBriefly(ClosedEye);
    }
}

Routine BearpantsHeadController::ShowEyesBriefly(int sprite) {
    for (const Ref<SpriteSelector>& eye : eyes) eye->SetSprite(sprite);
    co_await Steps(BlinkSteps);
    for (const Ref<SpriteSelector>& eye : eyes) eye->SetSprite(OpenEye);
}

Routine BearpantsHeadController::Sway() {
    // Runs without end between 4 and -4 degrees. A hundred steps of 0.01 cover about 63 percent of
    // the way, so the head turns back before it reaches the full tilt.
    for (float tilt = SwayDegrees;; tilt = -tilt) {
        for (int step = 0; step < SwaySteps; ++step) {
            TurnTowards(Owner(), tilt, 0.01f);
            co_await Step();
        }
    }
}

Routine BearpantsHeadController::Track(Ref<Object> touch) {
    // A grab while a touch is being followed starts no second loop.
    if (std::exchange(m_IsTracking, true)) co_return;
    // The object may vanish while it is followed, so it is tested on each round along with the
    // flag.
    while (m_IsTracking && touch) {
        for (const Ref<SpriteSelector>& eye : eyes) {
            // Points from the touch to the eye: a touch to the left gives 0 degrees, one straight
            // above gives -90.
            const Vector3 away = eye->Owner().Position() - touch->Position();
            TurnTowards(eye->Owner(), std::atan2(away.y, away.x) * RadiansToDegrees, 0.2f);
        }
        co_await EndOfFrame();
    }
    // Needed when the loop ended because the object was gone: the flag would still be set and
    // would turn away later grabs.
    m_IsTracking = false;
    for (int frame = 0; frame < EyeReturnFrames; ++frame) {
        for (const Ref<SpriteSelector>& eye : eyes) TurnTowards(eye->Owner(), 0, 0.5f);
        co_await Frame();
    }
    // Three halvings leave an eighth of the angle, which is removed here.
    for (const Ref<SpriteSelector>& eye : eyes) eye->Owner().SetLocalAngle(0);
}

// ---- The tail

Routine BearpantsTailController::WagForever() {
    while (true) {
        co_await Seconds(Random::Float(minInterval, maxInterval));
        co_await Wag();
    }
}

Routine BearpantsTailController::Wag() {
    // Swings to alternating sides with a reach of 40, 35 and so on down to 5, eight in all. Five
    // steps at 0.3 cover about 83 percent of each swing.
    for (float reach = WagDegrees, side = 1; reach > 0; reach -= WagDecayDegrees, side = -side) {
        for (int step = 0; step < WagSteps; ++step) {
            TurnTowards(Owner(), side * reach, 0.3f);
            co_await Step();
        }
    }
    Owner().SetLocalAngle(0);
}

// ---- Eye and wing

void EyeLogic::FaceLeft() { Get<SpriteRenderer>()->flipX = true; }
void EyeLogic::FaceRight() { Get<SpriteRenderer>()->flipX = false; }

Routine EyeLogic::Blink() {
    while (true) {
        // The closed picture comes first, so the eye blinks as soon as it starts.
        Get<SpriteRenderer>()->sprite = closed;
        for (int frame = 0; frame < blinkDurationFrames; ++frame) co_await Frame();
        Get<SpriteRenderer>()->sprite = open;
        co_await Seconds(Random::Float(blinkMinTime, blinkMaxTime));
    }
}

void WingFlutter::OnFrame() {
    const float angle = Owner().Angle();
    // The sign is set and not flipped, so several frames near the same bound keep one direction;
    // away from both bounds the last rate holds.
    if (std::abs(angle - upperBound) < WingTurnDegrees) m_CurrentRate = rate;
    if (std::abs(angle - lowerBound) < WingTurnDegrees) m_CurrentRate = -rate;
    Owner().Rotate({0, 0, m_CurrentRate * Time::Delta()});
}
