#pragma once

#include "engine/sound/audio_source.h"
#include "game/types/core_types.h"

// Plays one piece of background music on the AudioSource of its object, at its level times the player's setting.
// Its fades go on in a paused game.
class MusicPlayModule : public Component {
public:
    void Play(ESceneType sceneType, const Asset<AudioSample>& clip, bool loop, float level);
    void Stop();
    void Pause();
    void Continue();

    void SetLevel(float level);                                                   // ends a fade-in
    void FadeIn(float toLevel, float duration);                                   // from the present level, upwards or not
    void FadeOut(float duration);                                                 // and stop; nothing while it does so already
    void SetPauseAfterFadeOut(bool isPause) { m_IsPauseAfterFadeOut = isPause; }  // for the next one only
    void RefreshMusicVolume();

    ESceneType CurrentlyPlaying() const { return m_CurrentlyPlaying; }  // also while fading or paused; else Core
    bool IsMusicPlaying() const { return Source().IsPlaying() && !IsFadingOut(); }
    bool IsMusicFading() const { return m_Fade != EFade::None; }
    bool IsFadingOut() const { return m_Fade == EFade::Out; }
    bool IsMusicPaused() const { return m_IsMusicPaused; }
    AudioSource& Source() const { return *Get<AudioSource>(); }

protected:
    void OnFrame() override;

private:
    enum class EFade { None, In, Out };

    void StartFade(EFade fade, float toLevel, float duration);
    void FinishFadeOut();

    ESceneType m_CurrentlyPlaying = ESceneType::Core;
    float m_MusicVolumeCurrent = 1;
    EFade m_Fade = EFade::None;
    float m_MusicFadeStart = 0, m_MusicFadeEnd = 0, m_MusicFadeTimer = 0, m_MusicFadeDuration = 0;
    bool m_IsMusicPaused = false, m_IsPauseAfterFadeOut = false;
};
