#pragma once

#include "game/core/input/world_input.h"

// Decides what each finger in a puzzle acts on, in this order: the interface, a keyboard, a block or pillar, the bird,
// a creature, a thing that takes hold of it, or nothing, which drags the camera.
class PuzzleScreenInput : public SingletonComponent<PuzzleScreenInput, WorldInput> {
public:
    LayerMask buttonDownMask;   // is sent "OnColliderTouchUp" after a tap
    LayerMask interactionMask;  // is sent "OnColliderTouchDown"
    LayerMask playerMask, playerSwipeMask, npcMask, noteMask;

    void OnButtonDown(Vector2 screenPoint, int touchId) override;
    void OnButtonHold(Vector2 screenPoint, int touchId) override;
    void OnButtonUp(Vector2 screenPoint, int touchId) override;
    bool WantsTouchAt(Vector2 screenPoint) override;

    void Pause() override;  // the shuffle too
    void Continue(bool isRemoveTouches = true) override;

    bool IsUiButtonDown() const { return m_IsUiButtonDown; }  // the latest finger began on the interface
    void SetUiButtonDown(bool isDown) { m_IsUiButtonDown = isDown; }

protected:
    bool NewestWins() const override { return true; }

private:
    bool TouchKeyboard(Object& finger, int touchId);
    bool TouchBlock(PuzzleScreenTouch& touch);
    bool TouchBird(Object& finger);
    bool TouchCreature(Object& finger);
    bool IsKeyboardTouch(int touchId) const;
    void Tap(PuzzleScreenTouch& touch);

    std::optional<int> m_PuzzleEndSoloSwipeId;  // the finger whose swipe may send the bird away
    bool m_IsUiButtonDown = false;
};
