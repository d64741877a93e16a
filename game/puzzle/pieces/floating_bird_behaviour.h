#pragma once

#include "game/puzzle/pieces/falling_note_behaviour.h"

// A free block flies to the place that the builder gave it, and idles around there.
class FloatingBirdBehaviour : public FallingNoteBehaviour {
public:
    Vector3 freeFloatTarget;
    float straighteningDamping = 0.005f;
    float headingSpeed = 1;  // the least speed multiplier on its way there

    void SetFloatTarget(float targetX, float targetY);  // kept inside the screen's height
    void SetFloatingTarget();                           // these two ask the builder for a new column, and give the old one back
    void SetStartingTarget();
    void TeleportToFloatTarget() { Owner().SetPosition(freeFloatTarget); }
    bool IsOutsideScreenBoundaries() const;
    void Enable(bool enable) { SetOn(enable); }

    void Clear();                       // ends its routines, and allows one SetShootPlay
    void SetShootPlay(float waitTime);  // then its note sounds

    // ---- For the shuffle
    void SetDefaultInterpolation();
    void SetShuffleInterpolation();
    void SetMoveSpeedMultiplier(float multiplier) { m_MoveSpeedMultiplier = multiplier; }
    void SetMoveAreaShrinker(float factor) { m_MoveAreaShrinker = factor; }
    bool IsPuzzleShuffleChild() const { return m_IsPuzzleShuffleChild; }
    void SetIsPuzzleShuffleChild(bool isChild) { m_IsPuzzleShuffleChild = isChild; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStep() override;
    void OnReset() override;

private:
    void RideAlong();  // with a finger
    Vector2 FreeForce();
    void Settle();
    Vector2 Idle();
    bool BarsSlot() const;
    Vector2 Head();
    void SlipThroughAll(bool enable);
    void DrawIdleTarget();
    void WatchForBeingStuck();
    void Straighten();
    Routine PlayShootNoteAfter(float seconds);

    Vector2 m_IdleTarget, m_PreviousPosition;
    float m_MoveSpeedMultiplier = 1, m_MoveAreaShrinker = 1, m_StuckIdleMovementTimer = 0;
    bool m_IsGrabbedByPlayer = false, m_PlayShootNote = false, m_IsPuzzleShuffleChild = false, m_IsSlippingThrough = false;
};
