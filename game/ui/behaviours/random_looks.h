#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class ColorSwapper;
class Sprite;

class RandomScaleOnEnable : public Component {
public:
    Ref<Object> targetObject;  // none: its own
    Vector3 min, max;          // each axis is drawn by itself

protected:
    void OnEnable() override;
};

class RandomUniformScaleOnEnable : public Component {
public:
    Ref<Object> targetObject;  // none: its own
    float min = 0, max = 0;

protected:
    void OnEnable() override;
};

// Switches the SpriteRenderer on its object between the sprites of a list.
class SpriteSelector : public Component {
public:
    std::vector<Asset<Sprite>> sprites;

    void SetSprite(int index);  // past the end it begins again
    void SetRandomSprite() { SetSprite(Random::Int(0, std::ssize(sprites))); }
};

class RandomSpriteOnEnable : public SpriteSelector {
protected:
    void OnEnable() override { SetRandomSprite(); }
};

// These two keep copies of one animation from moving in step.
class RandomAnimSpeed : public Component {
public:
    float speedMin = 1, speedMax = 1;

    void UpdateSpeed() { SetSpeed(Random::Float(speedMin, speedMax)); }
    void SetSpeed(float speed);

protected:
    void OnStart() override { UpdateSpeed(); }
};

class RandomAnimStartTime : public Component {
protected:
    void OnStart() override;
};

// Comes and goes at random times, each time at another angle, and perhaps in another place and colour.
class RandomPhaser : public TimedBehaviour {
public:
    enum class EState { Hidden, Visible };

    float hideDurationMin = 1, hideDurationMax = 1, showDurationMin = 1, showDurationMax = 1;
    float rotationMin = 0, rotationMax = 0;
    bool isHorizontalPhase = false, isVerticalPhase = false;  // appears somewhere between those sides
    Ref<Object> leftSidePos, rightSidePos, topSidePos, bottomSidePos;
    Ref<ColorSwapper> colorSwapper;

    void SwitchState(EState nextState);

protected:
    void OnStart() override { SwitchState(Random::Int(0, 2) == 1 ? EState::Visible : EState::Hidden); }
    void OnFinished() override { SwitchState(m_CurrentState == EState::Hidden ? EState::Visible : EState::Hidden); }

private:
    EState m_CurrentState = EState::Hidden;
};

// Shows one of a list of objects, from its first frame on.
class SetChildActiveRandom : public Component {
public:
    std::vector<Ref<Object>> childObjects;

protected:
    void OnCreate() override;
    void OnStart() override;
};

// These two give the first renderer on or below them another picture.
class SetChildSprite : public Component {
public:
    Asset<Sprite> texture;

protected:
    void OnCreate() override;
};

class SetChildSpriteRandom : public Component {
public:
    std::vector<Asset<Sprite>> texture;

protected:
    void OnCreate() override;
};
