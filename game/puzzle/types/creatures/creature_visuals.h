#pragma once

#include "engine/objects/component.h"

class Sprite;
class SpriteRenderer;
class SpriteSelector;

// The mole's head: it sways and blinks, and its eyes follow a finger that drags a block.
class BearpantsHeadController : public Component {
public:
    std::vector<Ref<SpriteSelector>> eyes;  // each with the pictures open, closed and squinting

    void Squint();

protected:
    void OnCreate() override;

private:
    Routine Blink();
    Routine Sway();
    Routine ShowEyesBriefly(int sprite);
    Routine Track(Ref<Object> touch);

    bool m_IsTracking = false;
};

// It wags now and then, and when told.
class BearpantsTailController : public Component {
public:
    float minInterval = 3, maxInterval = 6;  // seconds

    void Wiggle() { Wag(); }

protected:
    void OnCreate() override { WagForever(); }

private:
    Routine WagForever();
    Routine Wag();
};

// An eye of one picture that blinks.
class EyeLogic : public Component {
public:
    Asset<Sprite> open, closed;
    int blinkDurationFrames = 2;
    float blinkMinTime = 5, blinkMaxTime = 5;

    void FaceLeft();
    void FaceRight();

protected:
    void OnStart() override { Blink(); }

private:
    Routine Blink();
};

// Rocks between two angles.
class WingFlutter : public Component {
public:
    float rate = 2;  // degrees a second
    float upperBound = 340, lowerBound = 20;

protected:
    void OnStart() override { m_CurrentRate = rate; }
    void OnFrame() override;

private:
    float m_CurrentRate = 0;
};
