/*
 * Turns a pull on the head into a target height for the neck. A touch starts a routine that keeps
 * writing the spring's target while the grabber holds on. Letting go plays the snapped notes if
 * the pull was long enough, and sets the target back to rest. The blocks in the slots are made
 * movable for the drag and for a short settling time after it.
 */
#include "game/puzzle/types/chord/snakebro_grabbable_head_controller.h"

#include "engine/physics/collider.h"
#include "game/core/input/puzzle_screen_touch.h"
#include "game/core/util/presence.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/chord/snakebro_spring_controller.h"
#include "game/ui/behaviours/params.h"

COMPONENT(SnakebroGrabbableHeadController, Component, snakeBroTransform, snakeController, snakeSpringController,
          OnColliderTouchDown)

namespace {

constexpr float ShortestNeck = 1, LongestNeck = 2.5f, AudiblePull = 0.2f;  // scales
constexpr float SecondsToSettle = 0.35f;

// The hint's hand has no touch, and holds on as long as it exists.
bool IsHolding(const Object* grabber) {
    if (!grabber) return false;
    const auto touch = grabber->Get<PuzzleScreenTouch>();
    return !touch || touch->IsEnabled();
}

bool DoesBirdMoveBlocks() {
    const auto puzzle = PuzzleBaseController::Instance();
    return puzzle && !puzzle->IsPuzzleEndScenario() && IsAnyActive<BirdieBaseController>();
}

}  // namespace

void SnakebroGrabbableHeadController::OnColliderTouchDown(Object* grabber) {
    const bool isHint = NotNone(grabber)->Name() == "PuzzleTutorialChordSpring";
    if (isHint && m_IsDragged) return;
    m_IsPlayerInput = !isHint;
    EnableSnappedObjectVerticalMovement(true);
    // This also drops a switch-off still waiting out the last drag's settling time, which would
    // otherwise stop the blocks in the middle of this one.
    StopRoutines();  // a second finger takes over
    FollowTouch(grabber);
    snakeSpringController->OnTouchDown();
}

Routine SnakebroGrabbableHeadController::FollowTouch(Ref<Object> grabber) {
    m_IsDragged = true;
    const float startY = grabber->Position().y;
    while (m_IsDragged && IsHolding(grabber)) {
        // With the neck resting at 1.8 and a snake scale of 1, a finger 0.5 higher gives 2.3, and
        // one 1 higher gives 2.8, cut to 2.5.
        const float pull = (grabber->Position().y - startY) * snakeBroTransform->LocalScale().y;
        snakeSpringController->currentTargetScaleY =
            Clamp(snakeSpringController->restingScaleY + pull, ShortestNeck, LongestNeck);
        co_await EndOfFrame();
    }
    Release();
    co_await Seconds(SecondsToSettle);
    EnableSnappedObjectVerticalMovement(false);
}

void SnakebroGrabbableHeadController::Release() {
    SnakebroSpringController& spring = *snakeSpringController;
    // Judged by the target, not the neck's present height, so a quick pull counts though the neck
    // lags behind; a push down counts too. It has to come before the target is reset.
    if (std::abs(spring.currentTargetScaleY - spring.restingScaleY) >= AudiblePull) {
        snakeController->PlaySnappedNotes();
        if (m_IsPlayerInput) m_IsFirstTimeDragged = true;
    }
    spring.currentTargetScaleY = spring.restingScaleY;
    spring.OnTouchUp();
    m_IsDragged = false;
}

BoxCollider* SnakebroGrabbableHeadController::GetCollider() const { return Get<BoxCollider>(); }
void SnakebroGrabbableHeadController::EnableHandleCollision(bool enable) { Get<BoxCollider>()->SetOn(enable); }

void SnakebroGrabbableHeadController::EnableSnappedObjectVerticalMovement(bool enable) {
    // Switching off is held back while a bird is active and the puzzle isn't in its end scenario.
    if (enable || !DoesBirdMoveBlocks()) snakeController->SetMovementForSoloJumps(enable);
}
