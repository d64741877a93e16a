#pragma once

#include "engine/objects/component.h"

class Dimmer;
class ParticleSystem;
class TutorialButtonTap;

// Darkens a scene but for a circle around the target of a forced hint. Template: "tutorials/dimmer", on the canvas
// after what it covers and before the hands.
class TutorialCircleFader : public SingletonComponent<TutorialCircleFader> {
public:
    Ref<Object> inputController;  // the world's input, which rests meanwhile; may be none
    Ref<Dimmer> centerImage;
    std::vector<Ref<ParticleSystem>> sceneParticles;  // these rest too

    void Show(bool immediate);
    void Hide(bool immediate);
    void SetPosition(const Object& target) { Owner().SetPositionXY(target.Position().XY()); }
    void EnableTaps(bool enable);           // without, they reach what it covers
    void EnableCenterRaycast(bool enable);  // whether the circle catches taps too
    void SetEmptyClickReceiver(TutorialButtonTap* hint);
    void OnEmptyClick();

    bool IsActive() const { return m_IsActive; }
    bool IsShownFor(const TutorialButtonTap& hint) const;
    bool IsFading() const;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void EnableImages(bool enable);

    Ref<TutorialButtonTap> m_TutorialButtonTap;
    std::vector<Ref<ParticleSystem>> m_StoppedParticles;
    bool m_IsActive = false;
};
