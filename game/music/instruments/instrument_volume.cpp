/*
 * Sets and fades the level of one mixer group. FadeTo records the start, the target and the
 * length, and Update moves along the curve from frame to frame, then puts the group back to its
 * resting volume. That volume differs between puzzles and other scenes.
 */
#include "game/music/instruments/instrument_volume.h"

#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/instruments/instrument_data.h"

float InstrumentVolume::GetCurrentVolume() const { return AudioMixer::Volume(m_Data->mixerGroup.Parameter()).value_or(0); }

void InstrumentVolume::Set(float decibels) {
    if (const std::string_view parameter = m_Data->mixerGroup.Parameter(); !parameter.empty()) {
        AudioMixer::SetVolume(parameter, decibels);
    }
}

void InstrumentVolume::SoundFadeOut(float duration) { FadeTo(AudioMixer::Silence, duration); }

bool InstrumentVolume::Update() {
    if (m_State == EState::Fading) {
        // Capped at the duration, so the last step evaluates the curve at exactly 1.
        m_Timer = std::min(m_Timer + Time::Delta(), m_Duration);
        Set(std::lerp(m_Start, m_End, Clamp01(Tuner::Instance()->nonLinearFadeCurve.Evaluate(m_Timer / m_Duration))));
        if (m_Timer >= m_Duration) m_State = EState::Ended;
    } else if (m_State == EState::Ended) {
        Set(RestingVolume());
        m_State = EState::Idle;
    }
    return m_State != EState::Idle;
}

void InstrumentVolume::FadeTo(float decibels, float duration) {
    m_State = EState::Fading;
    // Starts from the level heard now, so a fade begun during another one doesn't jump.
    m_Start = GetCurrentVolume();
    m_End = decibels;
    m_Timer = 0;
    // Update divides by this duration, hence the lower limit.
    m_Duration = std::max(duration, Tuner::Instance()->audioFadeDurationMin);
}

float InstrumentVolume::RestingVolume() const {
    return SceneLauncher::IsPuzzle() ? m_Data->volumePuzzle : m_Data->volumeSequencer;
}
