#pragma once

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"

class Button;
class ParticleSystem;
class SingleScale;

// A pack's first visit: the bird listens in the audience, walks to its podium at a tap or halfway through the song, and then
// the way to the map opens.
class PerformanceIntro : public Component, public Recovers {
public:
    Ref<Object> positionSoloHideBoxes;
    Ref<Object> buttonExitFullScreen;  // unseen; it takes the tap
    Ref<ParticleSystem> tapHint;
    Ref<Button> buttonExit;
    Ref<SingleScale> scalerButtonExit;
    float songIntroLoopWaitCount = 0.5f;  // a share of the song
    float applauseDuration = 0.2f;

    void SetUp();
    Routine Run();
    void OnButtonExitFullScreen();
    void GoToMap();  // it has been seen

protected:
    void OnRoutineFailed(std::string_view routine) override;  // the way to the map opens all the same

private:
    void ShowExit();
    bool IsWaitOver() const;

    bool m_IsTapped = false;
};
