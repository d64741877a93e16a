#pragma once

#include "engine/objects/component.h"

class AudioSample;

// The snake's neck: its object's height springs towards a target, a frame at a time.
class SnakebroSpringController : public Component {
public:
    Ref<Object> springHandle;  // the head; it is put on `neckTop`, so that it keeps its shape
    Ref<Object> neckTop;
    float currentTargetScaleY = 1.8f, restingScaleY = 1.8f, minScaleY = 1;
    float minScaleReboundDamping = 0.5f, springRate = 3, damping = 0.85f;
    Asset<AudioSample> upClip, downClip;

    void OnTouchDown() { m_NextSound = ESound::Up; }
    void OnTouchUp() { m_NextSound = ESound::Down; }
    void SetSoundEnabled(bool isEnabled) { m_IsSoundEnabled = isEnabled; }

protected:
    void OnFrame() override;

private:
    enum class ESound { None, Up, Down };

    void PlaySounds(float belowTarget);

    float m_SpringEnergy = 0;  // change of the scale in a frame
    ESound m_NextSound = ESound::Up;
    bool m_IsSoundEnabled = false;
};
