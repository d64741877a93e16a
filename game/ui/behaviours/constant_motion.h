#pragma once

#include "engine/objects/component.h"

// Spins about its own axes, and can be stopped.
class LinearRotation : public Component {
public:
    Vector3 rotation;  // degrees a second, times `speed`
    float speed = 0;
    bool isAutoStart = true, isTimeIndependentUpdate = true;

    void Activate();
    void Deactivate() { SetOn(false); }
    void Clear();  // stops upright in the world, however it was placed

protected:
    void OnStart() override { SetOn(isAutoStart || m_WasActivated); }
    void OnFrame() override;

private:
    bool m_WasActivated = false;
};

// Spins for ever, also in a paused game.
class ConstantRotate : public Component {
public:
    Vector3 rate;  // degrees a second

protected:
    void OnFrame() override { Owner().Rotate(rate * Time::UnscaledDelta()); }
};

// Drifts through the world; in a loop it jumps back to where it began.
class LinearScrolling : public Component {
public:
    Vector3 direction;  // units a second, times `speed`; z doesn't count
    float speed = 0;
    bool isRandomDirX = false, isRandomDirY = false;
    float randomDirXMin = 0, randomDirXMax = 0, randomDirYMin = 0, randomDirYMax = 0;
    Vector2 loopingEndPointOffset;  // from where it began, on the side towards which it drifts
    bool isLoopingX = false, isLoopingY = false;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Vector2 m_DirectionVector;
    std::optional<Vector2> m_MyStartPos;
};

// Flies along its own axes from each enabling on, which also shows its first child.
class ConstantTranslate : public Component {
public:
    Vector2 translation, translationRandomVarianceOnEnable;  // units a second, and by how much that may differ
    Vector2 stopAtPosition;                                  // within a unit of it, it lands there
    float lifetime = 5;                                      // 0: for ever
    bool stopAtCertainPosition = false, destroyAfterSeconds = true;

protected:
    void OnEnable() override;

private:
    Routine UpdateTranslation(Vector2 velocity);
    Routine DestroyAfterSeconds(float seconds);
};

// Lets the picture of a Quad flow.
class MoveTextureOffsetOnUpdate : public Component {
public:
    Vector2 rate;  // shares of the picture a second

protected:
    void OnFrame() override;
};

// Follows another object, by a share of the distance each frame.
class LerpTowardsTransform : public Component {
public:
    Ref<Object> target;
    Vector3 offset;
    float lerpT = 0.5f;

protected:
    void OnFrame() override;
};

// Turns its x axis away from another object; with a `plusAngle` of 180, towards it.
class LookAtOnUpdate : public Component {
public:
    Ref<Object> lookAtTarget;
    float plusAngle = 0;
    Vector3 localScale{1, 1, 1};
    float slerpT = 1;  // of the turn that is left, each frame

protected:
    void OnFrame() override;
};
