#pragma once

#include "game/core/input/press_helpers.h"
#include "game/types/core_types.h"

class LinearTransformCanvas;
class ParticleSystem;
class SingleScale;
class Text;

// The hearts of a screen: it follows the save, counts down to the next one, and shows the loss of one.
class HeartContainer : public SingletonComponent<HeartContainer> {
public:
    ESceneType sceneType = ESceneType::Hub;
    Ref<Text> textHearts;                  // a number,
    std::vector<Ref<Object>> heartImages;  // or a row in which the first ones are there
    Ref<Object> containerHeartTimeLimit;   // may be none
    Ref<Text> textHeartTimer;
    Ref<SingleScale> effectLostHeartScale;  // may be none
    Ref<LinearTransformCanvas> effectLostHeartMove;
    Ref<ParticleSystem> effectHeartBreak;  // where a heart of the row was
    Ref<ParticleSystem> effectRefill;      // may be none
    float heartJumpEffectDuration = 0.3f;

    void RemoveHeart();
    int CurrentHearts() const { return m_CurrentHearts; }  // as shown
    bool IsHeartLostEffect() const { return m_HeartLostEffect.IsRunning(); }
    static void GrowHearts();            // those that are due
    static std::string CountdownText();  // to the next heart: "07:42"

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    Routine HeartLostEffect();
    void RefreshHeartCounter();
    void UpdateTimeLimit();

    RoutineHandle m_HeartLostEffect;
    int m_CurrentHearts = -1;
};

// For developers: holding the hearts fills them, where the tuner allows it.
class HeartCheat : public PointerListener {
protected:
    void ButtonDown() override;
    void ButtonUp() override;

private:
    float m_PressTime = 0;
};
