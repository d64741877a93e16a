#pragma once

#include "engine/objects/component.h"

class BoxCollider;
class SnakebroController;
class SnakebroSpringController;

// The snake's head. Pulled far enough and let go, it plays the blocks in the slots.
class SnakebroGrabbableHeadController : public SingletonComponent<SnakebroGrabbableHeadController> {
public:
    Ref<Object> snakeBroTransform;  // its height turns the finger's way into the neck's scale
    Ref<SnakebroController> snakeController;
    Ref<SnakebroSpringController> snakeSpringController;

    void OnColliderTouchDown(Object* grabber);  // a finger's touch object, or the hint's hand
    void EnableHandleCollision(bool enable);
    BoxCollider* GetCollider() const;
    void EnableSnappedObjectVerticalMovement(bool enable);

    bool IsFirstTimeDragged() const { return m_IsFirstTimeDragged; }  // by the player, far enough
    void SetFirstTimeDragged(bool isDragged) { m_IsFirstTimeDragged = isDragged; }
    void SetDragged(bool isDragged) { m_IsDragged = isDragged; }
    bool IsPlayerInput() const { return m_IsPlayerInput; }

private:
    Routine FollowTouch(Ref<Object> grabber);
    void Release();

    bool m_IsFirstTimeDragged = false, m_IsDragged = false, m_IsPlayerInput = false;
};
