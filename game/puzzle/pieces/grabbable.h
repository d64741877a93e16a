#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"
#include "game/ui/behaviours/timed_behaviour.h"

class FallingNoteBehaviour;
class FloatingBirdBehaviour;
class RigidBody;
class RotateToStraightAndHold;

// Lets a finger drag a piece and a slot hold it, both on springs. Its object needs a RigidBody.
class Grabbable : public Component {
public:
    static constexpr float NoPositionZ = 1000;

    float maxOffset = 0.5f;  // between the finger and the piece's middle
    bool snappable = true;
    float grabbedSlowDownDistance = 2, grabbedMaxVelocity = 4, grabbedForceFactor = 550;
    float forceFactorDefault = 550, forceFactorInterpolation = 250;  // the slot's spring; the second in the water
    float freeFloatDamping = 0.9f, snappedDamping = 0.9f;            // of the velocity, each step
    float touchTimeout = 0.2f;  // a slot takes it for so long after it was let go; 0: at any time
    bool lockRotationWhenSnapped = false;
    float maxSnappedOffsetX = 0.085f;

    Ref<Object> grabbedBy, snappedTo;  // a touch's object; a slot's
    bool touched = false;              // a slot may take it
    bool isFixed = false;              // pre-placed or confirmed
    Vector3 fixedPosition;
    Event<Object*> onSetGrabbed;

    static int& PlayerGrabCount();  // pieces under fingers

    // ---- Fingers
    void NotifySetGrabbed(Object* touch);
    void NotifyGrabReleased();
    void SetGrabbed(Object* touch);
    void Drop();     // the touch has ended
    void SetFree();  // it is taken from the finger
    bool IsFree() const { return !grabbedBy; }
    bool IsDisabled() const { return m_IsDisabled; }  // fingers neither grab nor release it
    void SetIsDisabled(bool isDisabled);
    void ApplyGrabForce();
    Vector2 PlaceInHand();  // where the finger that holds it wants its middle

    // ---- Slots
    void SnapTo(Object* slot);
    void ReleaseSnap();
    Vector3 GetSnappedPosition() const;  // where it belongs; z is NoPositionZ where that is nowhere

    // ---- Pre-placed pieces. Enabling the piece frees it again, so activate it first.
    void SetFixed(bool newIsFixed, const NoteGroup& noteGroup);
    void SetFixed(bool newIsFixed, Note note) { SetFixed(newIsFixed, NoteGroup{{note}}); }
    void SetFixedMelodyObject();
    void SetFixedTarget(Object* target) { m_FixedTarget = target; }

    // ---- While the bird jumps
    void PrepareMovementForSoloJumps();
    void SetMovementForSoloJumps(bool enable);

    // ---- The body
    void EnableNoteBlockCollisions(bool enable);
    void EnablePhysicsInterpolation(bool enable);
    void ResetForces();
    void FreezeRotation() { Freeze({.rotation = true}); }
    void FreezeHorizontal() { Freeze({.x = true, .rotation = true}); }
    void FreezeNothing() { Freeze({}); }
    void FreezeMovement();
    void FreezeMovementSoloJumps();

    FallingNoteBehaviour* FallingNoteScript() const;
    RotateToStraightAndHold* UprightHold() const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStep() override;
    void OnReset() override;

private:
    struct Frozen {
        bool x = false, rotation = false;
    };
    // From the snap to resting exactly in the slot.
    enum class ELock { None, Waiting, MovingIn, Closing };
    struct State {
        ELock lock = ELock::None;
        Timer lockTimer, touchTimer, resnapWait;
        int resnapTicks = -1;               // steps until the lock begins anew; -1: not armed
        int unreleased = 0, undropped = 0;  // of the fingers that came down on it
        Vector2 offset, grabPoint;          // from the finger; where that came down
        float lift = 0, lifted = 0;         // above the finger on a phone; its share by now
        float targetZ = 0;
        bool isHoldingCamera = false, isNoteCollisionsIgnored = false;
        bool hasBeenInsideCollision = false, hasBeenDropped = false, hasSeenPlayerDrag = false;
    };

    void RunTimers();
    bool MoveSuddenly();  // true where that ends the step
    void ApplySnapForce(Vector2 target);
    bool StandFirm(float distance);
    bool IsBarredByPinnedNote() const;
    void WatchPlayerDrags(float distance);
    void StartLock();
    void FinishLock(Vector2 target);
    Vector3 HeldPosition() const;  // of a fixed or snapped piece
    bool IsAnotherHeld() const;
    void LeaveFinger();
    void SetFriction(float friction);
    void Freeze(Frozen frozen);

    Ref<RigidBody> m_Body;
    float m_Friction = 0;       // while no finger holds it
    Ref<Object> m_FixedTarget;  // moves, as the top of a pillar does
    State m_Now;
    bool m_IsDisabled = false;
};
