/*
 * Moves the tutorial hands through a gesture and repeats it until the child has done the task.
 * Begin starts Run, which waits for a calm moment, runs the kind's Demonstrate as a routine of its
 * own, stops it when the task is done or something holds it up, and glides the hands back to their
 * idle place. Watch keeps the answer to whether the task is done, and Run and its waits read that
 * flag between steps. The gestures further down are routines for a kind to await inside
 * Demonstrate.
 */
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

#include "engine/drawing/camera.h"
#include "engine/interface/event_system.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/tutorials/puzzle/creature_tap_hints.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(PuzzleTutorialController, Component, tutorialType, orderId, pivotPointOffset, birdiePointOffset, lerpCoefficient,
          handScaleDefault, handScaleDown)

namespace {
constexpr float SizePerCameraSize = 0.16f;  // the hand keeps its size on the screen at every zoom
constexpr float ViewMargin = 0.02f;         // of the screen
constexpr float RetreatShare = 0.12f;
// Both are seconds. BringIntoView spends the first one twice; the second must pass unbroken in
// WaitForCalm.
constexpr float WaitForCamera = 1.5f, CalmTime = 0.3f;

bool AreBlocksWhirling() {
    using enum PuzzleNoteShuffleManager::EState;
    const auto shuffle = PuzzleNoteShuffleManager::Instance();
    if (!shuffle) return false;
    return shuffle->IsPuzzleIntro() || shuffle->State() == GatherTogether || shuffle->State() == SpinAround ||
           shuffle->State() == SwitchPlace;
}
}  // namespace

void PuzzleTutorialController::OnCreate() {
    // Interval and chord puzzles replace whatever scales the fields held. This has to come before
    // Park, which already bends the hands to handScaleDefault.
    if (IsPuzzleKind(ELevelType::Interval)) {
        handScaleDefault = {0.85f, 0.85f, 1};
        handScaleDown = {0.6f, 0.6f, 1};
    } else if (IsPuzzleKind(ELevelType::Chord)) {
        handScaleDefault = {0.9f, 0.9f, 1};
        handScaleDown = {0.65f, 0.65f, 1};
    }
    m_IdlePosition = Object::Find("TutorialHandIdlePosition");
    // At least one HintHand must sit below this object, since the gestures and Retreat take the
    // first one with at(0).
    for (HintHand* hand : Owner().GetAllInChildren<HintHand>()) m_Hands.emplace_back(hand);
    Park();
    SetOn(false);
}

void PuzzleTutorialController::OnLateFrame() {
    // Run never asks IsTutorialDone itself, so this call is what lets a running demonstration
    // notice that the child has succeeded.
    Watch();
    const bool isShown = !m_IsParked && m_IsSpriteEnabled && !IsInvisible() && !IsAnyOpen<PuzzlePauseMenuController>();
    for (const Ref<HintHand>& hand : m_Hands) {
        hand->SetShown(isShown);
        // A camera size of 5 gives a hand of 0.8, and a size of 10 gives 1.6.
        if (const Camera* camera = Camera::Main()) hand->SetSize(camera->Size() * SizePerCameraSize);
    }
}

// ---- Its life

void PuzzleTutorialController::Begin() {
    // A second Begin does nothing, so two Runs can't move the same hands.
    if (std::exchange(m_IsStarted, true)) return;
    SetOn(true);
    OnBegin();
    // Comes after OnBegin, which may prepare what IsTutorialDone reads. If the task is done
    // already, Run skips its delay and its loop, and the hint finishes without a demonstration.
    Watch();
    Run();
}

void PuzzleTutorialController::Abort() {
    // The closing hooks are called only for a hint that has begun and not yet finished.
    // OnDemonstrationEnd can come here between two demonstrations, or a second time after the same
    // one, so an override has to bear that.
    if (m_IsStarted && !m_IsFinished) {
        Watch();
        OnDemonstrationEnd();
        OnEnd();
    }
    m_IsFinished = true;
    Owner().SetActive(false);
}

void PuzzleTutorialController::Watch() {
    // Once true it stays true and the kind is not asked again, even if the child undoes the task
    // afterwards.
    if (!m_IsDone) m_IsDone = IsTutorialDone() || m_IsPuzzleSolved;
}

Routine PuzzleTutorialController::Run() {
    co_await Rest(StartDelay());
    while (!m_IsDone) {
        co_await WaitForCalm();
        // The task may have been done during the wait, and then no further demonstration starts.
        if (m_IsDone) break;
        // Puts the hands at the idle place first, so that they set out from there when they become
        // visible.
        Park();
        m_IsParked = false;
        // Held by a handle so that it can be stopped in the middle of a gesture. The loop looks
        // between steps whether the task is done or something holds the hint up.
        const RoutineHandle demonstration = Demonstrate();
        while (demonstration.IsRunning() && !m_IsDone && !IsHeldUp()) co_await Step();
        demonstration.Stop();
        OnDemonstrationEnd();
        // The hands glide away even when the task is done, but the rest after it then ends at
        // once.
        co_await Retreat();
        co_await Rest(RepeatDelay());
    }
    OnEnd();
    // Set after OnEnd, because the manager waits for this flag and then switches the object off.
    m_IsFinished = true;
    SetOn(false);
}

Routine PuzzleTutorialController::Rest(float seconds) {
    for (float time = 0; time < seconds && !m_IsDone; time += Time::Delta()) co_await Step();
}

// A block that was just let go needs a moment to settle, and only then is it known what to show.
Routine PuzzleTutorialController::WaitForCalm() {
    // Any hold-up sets the count back to zero: after 0.2 seconds of calm, a touch means a full 0.3
    // again.
    for (float calm = 0; calm < CalmTime && !m_IsDone; calm = IsHeldUp() ? 0 : calm + Time::Delta()) co_await Step();
    // Asks afresh just before Run decides, instead of relying on the answer of the last late
    // frame.
    Watch();
}

Routine PuzzleTutorialController::Retreat() {
    for (const Ref<HintHand>& hand : m_Hands) hand->SetPressed(false);
    // The first hand alone decides when they have arrived; Park then puts them all on the exact
    // place.
    for (Glide glide{.share = RetreatShare}; !Glide::HasArrived(m_Hands.at(0)->Owner(), m_IdlePosition->Position());) {
        for (const Ref<HintHand>& hand : m_Hands) {
            hand->Bend({.scale = handScaleDefault}, 0.3f);
            glide.Step(hand->Owner(), m_IdlePosition->Position());
        }
        co_await Step();
    }
    Park();
}

void PuzzleTutorialController::Park() {
    // With this flag set OnLateFrame keeps the hands hidden, until Run clears it for the next
    // demonstration.
    m_IsParked = true;
    for (const Ref<HintHand>& hand : m_Hands) {
        hand->Owner().SetPositionXY(m_IdlePosition->Position().XY());
        hand->Bend({.scale = handScaleDefault});
        hand->SetShown(false);
    }
}

bool PuzzleTutorialController::IsHeldUp() const {
    return IsInvisible() || IsBirdRunning() || PuzzleScreenInput::Instance()->IsActiveTouches() ||
           NoteObject::IsPlayingDictation() || AreBlocksWhirling() || ShowingKeyboard() ||
           IsAnyShowing<PuzzleStartConfirmationSpeechBubble>();
}

// While a one-by-one hint is alive these hands are hidden, and IsHeldUp stops their demonstration
// too.
bool PuzzleTutorialController::IsInvisible() const { return OneByOneTutorialController::IsAlive(); }

// ---- Gestures

Routine PuzzleTutorialController::Tap(HintSpot spot) {
    if (!IsInReach(spot)) {
        co_await BringIntoView();
        co_return;
    }
    co_await MoveTo(spot);
    if (!IsInReach(spot)) co_return;  // it has drifted under a button
    co_await FlickAndHold();
    co_await ReleaseFlick();
}

Routine PuzzleTutorialController::Drag(HintSpot from, HintSpot to, float arcHeight) {
    // Only the start has to be free of buttons; for the goal it is enough to be in view.
    if (!IsInReach(from) || !IsInView(to)) {
        co_await BringIntoView();
        co_return;
    }
    co_await MoveTo(from);
    if (!IsInReach(from)) co_return;
    co_await FlickAndHold();
    PlayDragSound();
    Object& hand = m_Hands.at(0)->Owner();
    const Vector3 start = hand.Position();
    const float top = Camera::Main()->ViewportToWorld({0, 1 - 5 * ViewMargin}).y;
    // The arc gets only the room between the higher end and 90% of the view's height. With top at
    // 4, ends at 1 and 3 and an arcHeight of 2, it is 1; with no room it is 0 and the path stays
    // flat.
    const float arc = Clamp(top - std::max(start.y, to.At().y), 0.f, arcHeight);
    // Slower than other ways, since a block follows its finger on a spring.
    Glide glide{.share = lerpCoefficient / 8, .growth = 0.002f};
    // left is the share of the way still to go, from 1 towards 0. The goal is read again at each
    // step, so the path bends after a moving object.
    for (float left = 1; left * Distance(start, to.At()) > Glide::Near; glide.Grow()) {
        left *= 1 - glide.share;
        // First up, then across, and down from above.
        const float across = Clamp01(1.5f * left - 0.25f), height = std::pow(std::sin(Pi * left), 0.7f);
        // The hand moves sideways only while left falls from 5/6 to 1/6, eased at both ends. The
        // height is 0 at either end and full at left = 0.5.
        hand.SetPositionXY(
            {Lerp(to.At().x, start.x, across * across * (3 - 2 * across)), Lerp(to.At().y, start.y, left) + arc * height});
        co_await Step();
    }
    hand.SetPositionXY(to.At().XY());
    co_await Steps(10);
    co_await ReleaseFlick();
}

Routine PuzzleTutorialController::MoveTo(HintSpot spot, Glide glide) {
    // Only the first hand travels; a kind with more hands has to place the others itself.
    Object& hand = m_Hands.at(0)->Owner();
    while (!Glide::HasArrived(hand, spot.At())) {
        glide.Step(hand, spot.At());
        co_await Step();
    }
    hand.SetPositionXY(spot.At().XY());
}

Routine PuzzleTutorialController::FlickAndHold(int holdSteps) {
    if (IsAudible()) SoundManager::Instance()->PlaySoundTutorialTapDown();
    co_await Bend({.angle = HandPose::PressAngle, .scale = handScaleDown}, 3, 0.5f);
    co_await Steps(holdSteps);
}

Routine PuzzleTutorialController::ReleaseFlick(int passes, float share, int holdSteps) {
    if (IsAudible()) SoundManager::Instance()->PlaySoundTutorialTapRelease();
    co_await Bend({.scale = handScaleDefault}, passes, share);
    co_await Steps(holdSteps);
}

Routine PuzzleTutorialController::Bend(HandPose pose, int passes, float share) {
    // The angle alone tells a press from a release: FlickAndHold passes one, ReleaseFlick leaves
    // it out.
    for (const Ref<HintHand>& hand : m_Hands) hand->SetPressed(pose.angle != 0);
    for (int pass = 0; pass < passes; ++pass) {
        for (const Ref<HintHand>& hand : m_Hands) hand->Bend(pose, share);
        co_await Step();
    }
    for (const Ref<HintHand>& hand : m_Hands) hand->Bend(pose);
}

// It waits first, so that it doesn't take the view from a child who is looking around.
Routine PuzzleTutorialController::BringIntoView() {
    co_await Seconds(WaitForCamera);
    // If the demonstration is broken off during the first wait, the zoom is left alone. The second
    // wait gives the camera time to arrive before the hint goes on.
    PuzzleBaseController::Instance()->ShowDefaultZoom(true);
    co_await Seconds(WaitForCamera);
}

void PuzzleTutorialController::PlayDragSound() const {
    if (IsAudible()) SoundManager::Instance()->PlaySoundTutorialTapDrag();
}

// A block that stands in its place is muted for all but a tap, and this is one.
void PuzzleTutorialController::Sound(NoteObject& block) const {
    // Doesn't ask IsAudible, so the note sounds even for a kind that has turned the tap sounds
    // off.
    block.ShowNoteBlockTapEffect();
    block.PlayNoteSound();
    block.HighlightSprite();
}

// ---- Questions

bool PuzzleTutorialController::IsInView(const HintSpot& spot) {
    constexpr Rect View{{ViewMargin, ViewMargin}, {1 - ViewMargin, 1 - ViewMargin}};
    return View.Contains(Camera::Main()->WorldToViewport(spot.At().XY()));
}

bool PuzzleTutorialController::IsInReach(const HintSpot& spot) {
    const Object* above = EventSystem::RectangleAt(Camera::Main()->WorldToScreen(spot.At().XY()));
    // Interface elements inside the tutorial manager's own object don't count as cover, so the
    // hints' own graphics can't block the spot.
    return IsInView(spot) && (!above || above->IsInside(PuzzleTutorialManager::Instance()->Owner()));
}

bool PuzzleTutorialController::IsBirdRunning() {
    return BirdieController::Instance() && !BirdieController::Instance()->IsReady();
}

bool PuzzleTutorialController::IsChordRight() {
    const auto snake = SnakebroController::Instance();
    // The answer is judged only when every snap holds a note. Without a snake the result is false.
    return snake && snake->AllSnapsContainNotes() && snake->AnswerIsCorrect();
}

float PuzzleTutorialController::TutorialDelay() { return Tuner::Instance()->tutorialDelayDuration; }
