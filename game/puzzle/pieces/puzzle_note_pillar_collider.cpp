/*
 * Turns the vertical travel of one touch into a drag of the pillar: touching down records the
 * start height, each frame passes on the distance from there, and losing the touch ends the drag.
 */
#include "game/puzzle/pieces/puzzle_note_pillar_collider.h"

#include "engine/physics/collider.h"
#include "game/core/input/puzzle_screen_touch.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"

COMPONENT(PuzzleNotePillarCollider, Component, controller)

void PuzzleNotePillarCollider::OnFrame() {
    if (!m_IsMoveAction) return SetOn(false);
    if (!m_TouchScript || !m_TouchScript->IsEnabled()) return DisableMovement();
    const float deltaY = m_TouchScript->Owner().Position().y - m_MoveStartPosY;
    if (std::exchange(m_CurrentDeltaY, deltaY) != deltaY) controller->UpdatePillarDrag(deltaY);
}

void PuzzleNotePillarCollider::OnColliderTouchDown(Object* clicker, PuzzleScreenTouch* touchScript) {
    if (controller->IsEmptyNote()) return;
    controller->StartPillarDrag();
    m_TouchScript = touchScript ? touchScript : clicker->Get<PuzzleScreenTouch>().Get();
    m_MoveStartPosY = clicker->Position().y;
    m_CurrentDeltaY = 0;
    // A pillar whose movement is disabled has sounded its note by now, but it gets no drag: the
    // next OnFrame finds this false and switches the component off.
    m_IsMoveAction = !controller->IsPillarMovementDisabled();
    SetOn(true);
}

void PuzzleNotePillarCollider::DisableMovement() {
    if (!std::exchange(m_IsMoveAction, false)) return;
    controller->EndPillarDrag();
    SetOn(false);
}

void PuzzleNotePillarCollider::EnableCollisionBox(bool enable) { Get<BoxCollider>()->SetOn(enable); }
