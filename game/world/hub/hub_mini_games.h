#pragma once

#include "engine/objects/component.h"

class Animator;
class LoopingTransition;
class OffsetTransform;
class ParticleSystem;
class WorldText;

// The hub's lower right corner: the wheel, the sign of the daily challenge or the school, and the bird that lands on it.
// It keeps quiet under a pop-up.
class HubMiniGames : public SingletonComponent<HubMiniGames> {
public:
    enum class ESoloState { IntroWait, Intro, Idle };

    Ref<OffsetTransform> soloMoveIntro, soloMoveRestless;
    Ref<LoopingTransition> soloMoveIdle;
    Ref<Animator> soloAnimator;
    float introWaitDuration = 0.15f;
    float restlessTimeMin = 6, restlessTimeMax = 14;

    Ref<Object> parentSpinWheelOpen, parentSpinWheelLocked, parentDailyChallenges, parentStudyGroup;
    Ref<ParticleSystem> particlesSpinWheel, particlesDailyChallenges, particlesStudyGroup;  // each may be none
    Ref<WorldText> textWaitTime;

    void Activate();       // lets the bird come
    void InitSpinWheel();  // chooses the panels
    void OnOpenPopUp();
    void OnClosePopUp();

    void OnOpenDailyChallenge();
    void OnOpenStudyGroups();
    void OnOpenSpinWheel();

    ESoloState SoloState() const { return m_SoloState; }

protected:
    void OnStart() override { InitSpinWheel(); }
    void OnFrame() override;

private:
    void UpdateIntroWait();
    void UpdateIntro();
    void UpdateIdle();
    void UpdateSpinWheel();
    Routine FetchDailyChallenge();
    Routine OpenStudyGroups();

    ESoloState m_SoloState = ESoloState::IntroWait;
    float m_StateTimer = 0, m_RestlessTimer = 0, m_SpinWheelUpdateTimer = 0;
    RoutineHandle m_Opening;
    bool m_IsActivated = false, m_IsEnableSoloSounds = true;
};
