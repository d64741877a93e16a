#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/objects/component.h"

class AudioSource;

// Fades the sources of a note to silence and stops them; also in a paused game. It has frame work only while it fades.
class AudioFadeOut : public Component {
public:
    void Init(const std::vector<AudioSource*>& sources);  // on its own object

    // Without a curve the Tuner's, and never faster than its audioFadeDurationMin.
    void FadeOut(float duration, const Curve* fadeCurve = nullptr);
    void UpdateMasterVolume(float volume);  // the sources' own; a running fade goes on from its share of that
    void Reset();                           // no fade, and the master volume again

    bool IsActive() const { return IsOn(); }
    float FadeDuration() const { return m_FadeDuration; }
    bool IsFastFadeOut() const;  // one of the shortest duration is running

protected:
    void OnFrame() override;

private:
    void SetShare(float share);

    std::vector<AudioSource*> m_Sources;
    std::optional<Curve> m_FadeCurve;
    float m_MasterVolume = 1, m_Share = 1, m_StartShare = 1;
    float m_FadeDuration = 0, m_FadeTimer = 0;
};
