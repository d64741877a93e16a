#pragma once

#include "engine/drawing/animation/random_range.h"
#include "engine/objects/component.h"
#include "game/types/piece_types.h"

class Camera;
class ParticleSystem;

// Keeps the effect on its object the same size on the screen when a camera zooms. Below a canvas it does nothing:
// the canvas follows the zoom, and an effect is scaled with its parents.
class ParticleCameraSize : public Component {
public:
    // The size for which the effect was made: that camera's, else the number if it is switched on, else the main camera's.
    Ref<Camera> cameraDefault;
    float cameraSizeDefault = 12;
    bool isCameraSizeDefault = false;
    bool particleSpeed = false, particleSize = false, particleArea = false, particleRadius = false;  // what follows

    void Init();
    void RefreshCameraSize(float cameraSize);

protected:
    void OnCreate() override;
    void OnStart() override { Init(); }

private:
    float m_DefaultCameraSize = 0, m_DefaultRadius = 0;
    RandomRange<float> m_DefaultSpeed, m_DefaultSize;
    Vector2 m_DefaultAreaScale;
    bool m_Initialized = false;
};

// Plays the effect on its object for that one's duration, then makes its PARENT inactive; without one, its own object.
class ParticleDecay : public Component {
public:
    bool playOnEnable = true;
    bool startDecay = false;  // set it, and the time runs from its next frame

    void Play();
    void Stop();
    void ActivateDecay();

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    Routine Decay();
};

// Makes its object inactive when the last particle of the first effect on or below it is gone.
class ParticleDisableAfterPlay : public Component {
protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<ParticleSystem> m_ParticleSystem;
};

// Several effects as one. Those with a ParticleDecay are played and stopped through it.
class ParticleGroup : public Component {
public:
    std::vector<Ref<ParticleSystem>> particles;
    std::vector<Ref<ParticleCameraSize>> particleCameraSize;

    void Play(Vector3 position);
    void Stop();
    void RefreshCameraSize(float cameraSize);
};

// Leaves an effect beside itself at each tap on its collider. The effect must remove itself.
class ParticleOnClick : public Component {
public:
    Asset<Template> particlePrefab;
    bool inheritRotation = false;

    void OnColliderTouchUp();
};

// For buttons and other events in data.
class ParticlePlay : public Component {
public:
    Ref<ParticleSystem> myParticle;

    void PlayParticle();
};

// Shows a pooled effect where it is hit, the harder the larger; not for the bird, nor for what is on the default layer.
class CollisionEffect : public Component {
public:
    EffectType effectType = EffectType::Ground;

protected:
    void OnContactBegin(const Contact& contact) override;
};

// Destroys what hits it, if that bears a tag that occurs in the text.
class DestroyObjectOnCollisionEnter : public Component {
public:
    std::string tags;

protected:
    void OnContactBegin(const Contact& contact) override;
};
