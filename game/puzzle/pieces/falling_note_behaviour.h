#pragma once

#include "engine/objects/component.h"

// A wrong block drops out of its slot, and is shot in again or goes.
class FallingNoteBehaviour : public Component {
public:
    float fallingDuration = 1.25f, stunnedGravity = 3;
    bool shootAfterFall = true;
    Event<FallingNoteBehaviour*> onDied;

    void Fall();
    void Deactivate();  // ends a fall

    bool IsStunned() const { return m_IsStunned; }  // it is falling

protected:
    void OnCreate() override;
    void OnReset() override;

    void ReleaseFloatTarget();  // gives its column back

    float m_GivenFloatTargetX = 0;  // the column that it holds
    bool m_IsReachedFloatTarget = false;
    bool m_IsPassiveMode = false;  // just let go: it stays where it comes to rest

private:
    Routine FallingCoroutine();
    Routine ComeBack();

    float m_DefaultGravityScale = 0;
    bool m_IsStunned = false;
};
