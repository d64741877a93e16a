#pragma once

#include "game/core/input/world_input_lock.h"
#include "game/progression/exp_bar.h"

class SingleScale;

// Shows a gain of experience over the whole screen, in place of the screen's own bar, and goes by itself.
class PlayerExpBarIncrease : public SingletonComponent<PlayerExpBarIncrease, ExpBar> {
public:
    static constexpr float EXP_TICK_DURATION = 0.0075f;  // seconds of fill for each point

    Ref<SingleScale> scaleAppear;
    float durationPauseAfterFillUp = 0.5f;

    void SetInputController(WorldInput* worldInput);  // is off while it shows
    void Show();                                      // after IncreasePlayerExp
    void OnExit();                                    // to the end of the fill, and away
    void Disappear(bool instant);
    void ForceClose();
    bool IsFinished() const { return m_State == EState::Invalid; }

private:
    enum class EState { Invalid, Showing, Disappear };

    Routine Present();
    Routine Leave(bool instant);
    void EnableWorldInput(bool enable);

    WorldInputLock m_WorldInput;
    EState m_State = EState::Invalid;
};
