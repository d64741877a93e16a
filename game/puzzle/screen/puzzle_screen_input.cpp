/*
 * Routes each finger from press to release. OnButtonDown records a touch and offers it to one
 * target after another until one takes it; OnButtonHold moves the touch and feeds the keyboard or
 * the end swipe; OnButtonUp turns a short touch into a tap, releases what was held and removes the
 * touch. The touch record carries the held piece between these calls, and a list of ids marks the
 * fingers that belong to a keyboard. In the end scenario creatures answer to a tap instead of a
 * press, and a swipe from the bird can send it away.
 */
#include "game/puzzle/screen/puzzle_screen_input.h"

#include "engine/interface/event_system.h"
#include "game/core/context/layer_utils.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_pillar_collider.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/puzzle_zoom_parent_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"

COMPONENT(PuzzleScreenInput, WorldInput, buttonDownMask, interactionMask, playerMask, playerSwipeMask, npcMask, noteMask)

namespace {
constexpr float SwipeInClickDistances = 3;

bool IsEndScenario() {
    const auto puzzle = PuzzleBaseController::Instance();
    return puzzle && puzzle->IsPuzzleEndScenario();
}

Vector2 PointOf(const Object& finger) { return finger.Position().XY(); }

// A disabled Grabbable counts as none, both when a piece is picked up and when it is let go.
Grabbable* UsableGrabbable(Object* piece) {
    Grabbable* grabbable = piece ? piece->Get<Grabbable>() : nullptr;
    return grabbable && !grabbable->IsDisabled() ? grabbable : nullptr;
}
}  // namespace

// ---- A finger comes down

void PuzzleScreenInput::OnButtonDown(Vector2 screenPoint, int touchId) {
    if (const auto zoom = PuzzleZoomParentController::Instance()) zoom->HideInfoBubbles();
    // This is noted even while paused, so IsUiButtonDown stays right for the latest finger. Such a
    // finger gets no touch record, and its later hold and release find nothing to act on.
    m_IsUiButtonDown = EventSystem::BeganOnInterface(touchId) || IsTouchingUIElement(GetPosition(screenPoint));
    if (m_IsUiButtonDown || m_IsPaused) return;

    PuzzleScreenTouch& touch = AddTouch(screenPoint, touchId);
    Object& finger = touch.Owner();
    touch.isHoldingObject = false;
    touch.heldObject = nullptr;
    m_ClickStart = PointOf(finger);

    // The keyboard comes before the player-only check, so it can be played even when otherwise
    // only the bird may be touched.
    if (TouchKeyboard(finger, touchId)) return;
    if (m_IsPlayerInputOnly) {
        if (!touch.isHasty) TouchBird(finger);
        return;
    }
    if (TouchBlock(touch)) return;
    // A hasty touch may play the keyboard or take a block, but it never reaches the bird, a
    // creature or an interactive thing.
    if (touch.isHasty) return NotifyTouchDown(&finger, touchId);
    if (IsEndScenario()) {
        // Only remembers the finger and doesn't end the routing: the same press may still reach an
        // interactive thing below. The swipe itself is judged in OnButtonHold.
        if (!m_IsPlayerInputDisabled && CastHit(m_ClickStart, playerSwipeMask, true)) m_PuzzleEndSoloSwipeId = touchId;
    } else if ((!m_IsPlayerInputDisabled && TouchBird(finger)) || TouchCreature(finger)) {
        return;
    }
    if (Object* thing = CastHit(m_ClickStart, interactionMask, true)) {
        thing->Send("OnColliderTouchDown", &finger);
    } else {
        NotifyTouchDown(&finger, touchId);
    }
}

bool PuzzleScreenInput::TouchKeyboard(Object& finger, int touchId) {
    VirtualInstrumentManager* keyboard = ShowingKeyboard();
    if (!keyboard || !keyboard->IsInsideTouchArea(PointOf(finger))) return false;
    keyboard->CheckButtonDown(PointOf(finger), touchId);
    NotifyTouchDown(&finger, touchId);
    // From here on the id decides the finger's path: holds go to the keyboard even outside its
    // area, and the release can't become a tap.
    m_ListVirtualInstrumentTouchId.push_back(touchId);
    return true;
}

bool PuzzleScreenInput::TouchBlock(PuzzleScreenTouch& touch) {
    Object& finger = touch.Owner();
    Object* piece = CastHitClosest(PointOf(finger), noteMask, true);
    if (!piece) return false;
    if (const auto block = piece->Get<NoteObject>()) {
        block->OnColliderTouchDown(&finger);
    } else if (const auto pillar = piece->Get<PuzzleNotePillarCollider>()) {
        pillar->OnColliderTouchDown(&finger, &touch);
    }
    // Set after the handlers, one of which receives the touch itself, so the record ends up with
    // the piece that was hit.
    touch.heldObject = piece;
    touch.isHoldingObject = true;
    if (Grabbable* grabbable = UsableGrabbable(piece)) {
        grabbable->NotifySetGrabbed(&finger);
        NotifyInputGrab(&finger);
    }
    // A block touched in the end scenario also counts as a tap on the screen.
    if (IsEndScenario()) PuzzleBaseController::Instance()->OnPuzzleEndScenarioScreenTap();
    return true;
}

bool PuzzleScreenInput::TouchBird(Object& finger) {
    Object* hit = CastHit(PointOf(finger), playerMask, true);
    if (!hit) return false;
    // The bird reacts on the press, although the method called is its touch-up. A hit without a
    // bird in its parents still uses up the finger.
    if (BirdieController* bird = hit->GetInParents<BirdieController>()) bird->OnColliderTouchUp(&finger);
    return true;
}

bool PuzzleScreenInput::TouchCreature(Object& finger) {
    Object* hit = CastHit(PointOf(finger), npcMask, true);
    if (!hit) return false;
    if (const auto mole = hit->GetInParents<IntervalAnimalController>()) {
        mole->OnColliderTouchDown(&finger);
        return true;
    }
    const auto musician = hit->GetInParents<DictationCreatureController>();
    if (musician) musician->OnColliderTouchDown();
    // Unlike in TouchBird, a hit that belongs to neither kind of creature returns false, and the
    // search for a target goes on.
    return musician != nullptr;
}

// ---- It moves, and lifts

void PuzzleScreenInput::OnButtonHold(Vector2 screenPoint, int touchId) {
    PuzzleScreenTouch* touch = FindTouch(touchId);
    if (m_IsPaused || !touch) return;
    const Vector2 point = GetPosition(screenPoint);
    touch->Owner().SetPosition(point);

    if (IsKeyboardTouch(touchId)) {
        if (VirtualInstrumentManager* keyboard = ShowingKeyboard()) keyboard->CheckButtonHold(point, touchId);
    } else if (m_PuzzleEndSoloSwipeId == touchId && point.x - m_ClickStart.x > SwipeInClickDistances * clickDistanceThreshold) {
        m_PuzzleEndSoloSwipeId.reset();
        // With its record gone, the finger's release does nothing more, so the swipe can't also
        // end as a tap.
        RemoveTouch(touchId);
        if (const auto bird = BirdieBaseController::Instance()) bird->PuzzleVictoryFlyAway();
    }
}

void PuzzleScreenInput::OnButtonUp(Vector2, int touchId) {
    // Both marks are cleared before the early return, so a finger lifted during a pause doesn't
    // leave them behind.
    if (m_PuzzleEndSoloSwipeId == touchId) m_PuzzleEndSoloSwipeId.reset();
    m_IsUiButtonDown = false;
    PuzzleScreenTouch* touch = FindTouch(touchId);
    if (m_IsPaused || !touch) return;
    if (m_IsPlayerInputOnly) return RemoveTouch(touchId);

    NotifyTouchUp(&touch->Owner());
    // The number of erased ids tells whether the finger belonged to a keyboard, and forgets it in
    // the same step.
    if (std::erase(m_ListVirtualInstrumentTouchId, touchId) > 0) {
        if (VirtualInstrumentManager* keyboard = ActiveKeyboard()) keyboard->CheckButtonUp(touchId);
    } else if (IsTap(*touch)) {
        Tap(*touch);
    }
    if (Grabbable* grabbable = UsableGrabbable(touch->heldObject)) grabbable->NotifyGrabReleased();
    // Must come last, since the tap and the grab release above still read the touch.
    RemoveTouch(touchId);
}

void PuzzleScreenInput::Tap(PuzzleScreenTouch& touch) {
    Object& finger = touch.Owner();
    // A held note block takes the tap for itself, even from a hasty touch; nothing beneath it is
    // asked.
    if (NoteObject* block = touch.heldObject ? touch.heldObject->Get<NoteObject>() : nullptr)
        return block->OnColliderTouchUp(&finger);
    if (touch.isHasty) return;
    // OnButtonDown passes creatures over in the end scenario, so they get their turn here, unless
    // the finger holds a piece.
    if (IsEndScenario() && !touch.isHoldingObject && TouchCreature(finger)) return;
    Object* button = CastHit(PointOf(finger), buttonDownMask, true);
    if (button && !LayerUtils::IsPlayerLayer(button->PhysicsLayer())) button->Send("OnColliderTouchUp", &finger);
}

bool PuzzleScreenInput::IsKeyboardTouch(int touchId) const {
    return std::ranges::count(m_ListVirtualInstrumentTouchId, touchId) > 0;
}

bool PuzzleScreenInput::WantsTouchAt(Vector2 screenPoint) {
    const VirtualInstrumentManager* keyboard = ShowingKeyboard();
    // A keyboard claims its area in addition to whatever the base class wants.
    return (keyboard && keyboard->IsInsideTouchArea(GetPosition(screenPoint))) || WorldInput::WantsTouchAt(screenPoint);
}

// ---- From the game

void PuzzleScreenInput::Pause() {
    WorldInput::Pause();
    if (const auto shuffle = PuzzleNoteShuffleManager::Instance()) shuffle->Pause();
    // A swipe begun before the pause must not finish after it; Continue clears the id again for
    // the same reason.
    m_PuzzleEndSoloSwipeId.reset();
}

void PuzzleScreenInput::Continue(bool isRemoveTouches) {
    WorldInput::Continue(isRemoveTouches);
    if (const auto shuffle = PuzzleNoteShuffleManager::Instance()) shuffle->Continue();
    m_PuzzleEndSoloSwipeId.reset();
}
