#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

class LinearTransformCanvas;
class SingleScale;
class Text;

// The hearts of a screen: it follows the save, counts down to the next one, and shows the loss of one.
class HeartContainer : public SingletonComponent<HeartContainer> {
public:
    ESceneType sceneType = ESceneType::Hub;
    Ref<Text> textHearts;                  // a number,
    std::vector<Ref<Object>> heartImages;  // or a row in which the first ones are there
    Ref<Object> containerHeartTimeLimit;   // may be none
    Ref<Text> textHeartTimerMinutes, textHeartTimerSeconds;
    Ref<SingleScale> effectLostHeartScale;  // may be none
    Ref<LinearTransformCanvas> effectLostHeartMove;
    Asset<Template> effectHeartBreak;  // where a heart of the row was
    float heartJumpEffectDuration = 0.3f;

    void RemoveHeart();
    void RefillHearts();
    int CurrentHearts() const { return m_CurrentHearts; }  // as shown
    bool IsHeartLostEffect() const { return m_HeartLostEffect.IsRunning(); }

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    Routine HeartLostEffect();
    void RefreshHeartCounter();
    void SetHeartWaitTime();
    void UpdateTimeLimit();

    RoutineHandle m_HeartLostEffect;
    double m_TotalSecondsLeft = 0;
    int m_CurrentHearts = -1;
};
