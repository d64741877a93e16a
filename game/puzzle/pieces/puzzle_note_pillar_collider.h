#pragma once

#include "engine/objects/component.h"

class PuzzleNotePillarController;
class PuzzleScreenTouch;

// Where a pillar is touched. It follows one finger, and is on only meanwhile.
class PuzzleNotePillarCollider : public Component {
public:
    Ref<PuzzleNotePillarController> controller;

    void OnColliderTouchDown(Object* clicker, PuzzleScreenTouch* touchScript = nullptr);  // none: the clicker's own
    void DisableMovement();                                                               // ends a drag
    void EnableCollisionBox(bool enable);
    bool IsMoveAction() const { return m_IsMoveAction; }

protected:
    void OnFrame() override;

private:
    Ref<PuzzleScreenTouch> m_TouchScript;
    float m_MoveStartPosY = 0, m_CurrentDeltaY = 0;
    bool m_IsMoveAction = false;
};
