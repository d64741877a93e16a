/*
 * Keeps a block near its target by undoing a step that both leads away from the target and ends
 * beyond the limit.
 */
#include "game/puzzle/pieces/hold_note_block_inside_area.h"

#include "game/puzzle/pieces/grid_manager.h"

COMPONENT(HoldNoteBlockInsideArea, Component, areaGridSize)

void HoldNoteBlockInsideArea::OnStep() {
    if (m_TargetTransform) m_TargetPos = m_TargetTransform->Position().XY();
    const float distance = Distance(m_TargetPos, Owner().Position().XY());
    if (distance > Distance(m_TargetPos, m_PreviousPos) && distance > m_DistanceMax) Owner().SetPosition(m_PreviousPos);
    m_PreviousPos = Owner().Position().XY();
}

void HoldNoteBlockInsideArea::Activate(Object* target) {
    Activate(target->Position().x, target->Position().y);
    // Has to come after the other overload, which clears it.
    m_TargetTransform = target;
}

void HoldNoteBlockInsideArea::Activate(float targetX, float targetY) {
    m_TargetTransform = nullptr;
    m_TargetPos = {targetX, targetY};
    // With both defaults this is 0.25 * 1.14 = 0.285.
    m_DistanceMax = areaGridSize * GridManager::Instance()->slotSize;
    // Keeps the first step from being measured against a place from an earlier activation.
    m_PreviousPos = Owner().Position().XY();
    SetOn(true);
}
