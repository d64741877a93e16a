/*
 * A fade is kept as a share of the master volume, and each source is set to the product of the
 * two. OnFrame lowers the share from where FadeOut found it, then switches the sources and itself
 * off. Init has to come first, with at least one source, because the master volume is read from
 * the front one.
 */
#include "game/core/sound/audio_fade_out.h"

#include "engine/sound/audio_source.h"
#include "game/core/context/tuner.h"

COMPONENT(AudioFadeOut, Component)

void AudioFadeOut::OnFrame() {
    m_FadeTimer = std::min(m_FadeTimer + Time::UnscaledDelta(), m_FadeDuration);
    if (m_FadeTimer < m_FadeDuration) {
        const Curve& curve = m_FadeCurve ? *m_FadeCurve : Tuner::Instance()->nonLinearFadeCurve;
        // From a starting share of 0.5, a curve value of 0.5 gives 0.25.
        return SetShare(m_StartShare * (1 - Clamp01(curve.Evaluate(m_FadeTimer / m_FadeDuration))));
    }
    for (AudioSource* source : m_Sources) source->SetOn(false);
    SetOn(false);
}

void AudioFadeOut::Init(const std::vector<AudioSource*>& sources) {
    m_Sources = sources;
    m_MasterVolume = sources.front()->Volume();
    SetOn(false);
}

void AudioFadeOut::FadeOut(float duration, const Curve* fadeCurve) {
    m_FadeCurve = fadeCurve ? std::optional(*fadeCurve) : std::nullopt;
    m_FadeDuration = std::max(duration, Tuner::Instance()->audioFadeDurationMin);
    m_FadeTimer = 0;
    m_StartShare = m_Share;
    SetOn(true);
}

void AudioFadeOut::UpdateMasterVolume(float volume) {
    m_MasterVolume = volume;
    SetShare(m_Share);
}

void AudioFadeOut::Reset() {
    SetOn(false);
    SetShare(1);
}

// The exact comparison works because FadeOut raises shorter durations to this very value.
bool AudioFadeOut::IsFastFadeOut() const { return IsActive() && m_FadeDuration == Tuner::Instance()->audioFadeDurationMin; }

void AudioFadeOut::SetShare(float share) {
    m_Share = share;
    for (AudioSource* source : m_Sources) source->SetVolume(m_MasterVolume * share);
}
