/*
 * Advances a timer and lets derived behaviours draw each step. A frame moves the timer, then
 * applies the new share, then reports the end, so the final pose is written before anything reacts
 * to it.
 */
#include "game/ui/behaviours/timed_behaviour.h"

COMPONENT(TimedBehaviour, Component, isTimeIndependentUpdate, isManualUpdate, isOvershooting, Deactivate)

void Timer::Start(float seconds, ERepeat repeat) {
    SetDuration(seconds);
    m_Repeat = repeat;
    Replay();
}

bool Timer::Advance(float seconds) {
    if (!m_IsRunning) return false;
    // The end was held for one step, and only now does the next round begin. Time beyond the end
    // is dropped.
    if (m_Repeat == ERepeat::Restart && m_Elapsed >= m_Duration) m_Elapsed = 0;
    m_Elapsed += Time::ToUnits(seconds);
    if (m_Repeat == ERepeat::Endless || m_Elapsed < m_Duration) return false;

    m_Elapsed = m_Duration;
    m_IsRunning = m_Repeat == ERepeat::Restart;
    return !m_IsRunning;
}

float Timer::Share() const { return m_Duration == 0 ? 1 : static_cast<float>(static_cast<double>(m_Elapsed) / m_Duration); }

void Timer::SetDuration(float seconds) { m_Duration = std::max<int64_t>(Time::ToUnits(seconds), 0); }

void TimedBehaviour::OnFrame() {
    if (isManualUpdate || !Advance()) SetOn(false);
}

void TimedBehaviour::Deactivate() {
    m_Timer.Stop();
    SetOn(false);
}

void TimedBehaviour::Run(float seconds, ERepeat repeat) {
    m_Timer.Start(seconds, repeat);
    SetOn(!isManualUpdate);
}

void TimedBehaviour::RunAgain() {
    m_Timer.Replay();
    SetOn(!isManualUpdate);
}

bool TimedBehaviour::Advance(float seconds) {
    if (!IsActive()) return false;
    const bool hasEnded = m_Timer.Advance(seconds);
    Apply();
    if (hasEnded) OnFinished();
    // Asked again only after the end was reported, because that call may have started the timer
    // anew.
    if (!IsActive()) SetOn(false);
    return true;
}
