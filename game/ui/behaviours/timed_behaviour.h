#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

enum class ERepeat {
    Once,
    Restart,  // shows its end, then begins again
    Endless,  // runs on past its duration: the curve's "after" makes the repetition
};

// The law of time of all behaviours. It counts in the clock's whole units, so 0.3 s are 18 frames and never 19.
class Timer {
public:
    void Start(float seconds, ERepeat repeat = ERepeat::Once);
    void Replay() {
        m_Elapsed = 0;
        m_IsRunning = true;
    }
    void Stop() { m_IsRunning = false; }
    bool Advance(float seconds);  // true for the step with which it ends

    bool IsRunning() const { return m_IsRunning; }
    float Share() const;  // of its duration; 1 where that is 0
    float Elapsed() const { return static_cast<float>(Time::ToSeconds(m_Elapsed)); }
    void SetElapsed(float seconds) { m_Elapsed = Time::ToUnits(seconds); }
    void SetDuration(float seconds);
    void SkipToEnd() { m_Elapsed = m_Duration; }  // the next step ends it

private:
    int64_t m_Elapsed = 0, m_Duration = 1;
    ERepeat m_Repeat = ERepeat::Once;
    bool m_IsRunning = false;
};

// Whatever changes its object over a time. It is on only while its timer runs. All operations may be called before
// the first frame and on an inactive object, where the time stands still.
class TimedBehaviour : public Component {
public:
    bool isTimeIndependentUpdate = false;  // goes on in a paused game
    bool isManualUpdate = false;           // its owner steps it
    bool isOvershooting = false;           // the curve may leave 0 to 1, as "back" does

    bool IsActive() const { return m_Timer.IsRunning(); }
    void Deactivate();  // stops where it is

protected:
    void OnFrame() override;

    virtual void Apply() {}       // after each step of the timer
    virtual void OnFinished() {}  // after the last Apply; it may run again

    void Run(float seconds, ERepeat repeat = ERepeat::Once);
    void RunAgain();
    bool Advance() { return Advance(isTimeIndependentUpdate ? Time::UnscaledDelta() : Time::Delta()); }
    bool Advance(float seconds);  // false where it was idle

    template <class T>
    T Blend(T from, T to, const Curve& curve) const {
        const float factor = curve.Evaluate(m_Timer.Share());
        return LerpUnclamped(from, to, isOvershooting ? factor : Clamp01(factor));
    }

    Timer m_Timer;
};
