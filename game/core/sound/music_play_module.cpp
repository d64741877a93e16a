/*
 * The volume heard is a level held here times the player's setting, so a change of setting can be
 * applied without disturbing a fade. OnFrame moves the level along a curve and is switched on only
 * by StartFade. A finished fade-out ends in Stop, or in Pause where that was requested.
 */
#include "game/core/sound/music_play_module.h"

#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/time_utils.h"

COMPONENT(MusicPlayModule, Component)

void MusicPlayModule::OnFrame() {
    if (!IsMusicFading()) return SetOn(false);
    // Capped at the duration, so that the equality test below is met on the last step.
    m_MusicFadeTimer = std::min(m_MusicFadeTimer + TimeScaleIndependentUpdate::DeltaTime(), m_MusicFadeDuration);
    const Curve& curve = IsFadingOut() ? Tuner::Instance()->musicFadeOutCurve : Tuner::Instance()->musicFadeInCurve;
    m_MusicVolumeCurrent = Lerp(m_MusicFadeStart, m_MusicFadeEnd, curve.Evaluate(m_MusicFadeTimer / m_MusicFadeDuration));
    RefreshMusicVolume();
    // The fade is cleared before FinishFadeOut runs, so a paused piece no longer counts as fading
    // out.
    if (m_MusicFadeTimer == m_MusicFadeDuration && std::exchange(m_Fade, EFade::None) == EFade::Out) FinishFadeOut();
}

void MusicPlayModule::Play(ESceneType sceneType, const Asset<AudioSample>& clip, bool loop, float level) {
    // Clears what the previous piece left behind: a running fade, a pause, or a request for one.
    Stop();
    SetLevel(level);
    Source().SetSample(clip);
    Source().SetLooping(loop);
    Source().Play();
    m_CurrentlyPlaying = sceneType;
}

void MusicPlayModule::Stop() {
    Source().Stop();
    m_CurrentlyPlaying = ESceneType::Core;
    m_Fade = EFade::None;
    m_IsMusicPaused = m_IsPauseAfterFadeOut = false;
}

void MusicPlayModule::Pause() {
    // Without this, a stopped source would be marked as paused and Continue would resume it.
    if (!Source().IsPlaying()) return;
    Source().Pause();
    m_IsMusicPaused = true;
}

void MusicPlayModule::Continue() {
    if (std::exchange(m_IsMusicPaused, false)) Source().Resume();
}

void MusicPlayModule::SetLevel(float level) {
    // Moving the start as well lets a running fade-out go on from the new level; at 0 it finishes
    // unheard but still stops the piece.
    m_MusicVolumeCurrent = m_MusicFadeStart = level;
    if (m_Fade == EFade::In) m_Fade = EFade::None;
    RefreshMusicVolume();
}

void MusicPlayModule::FadeIn(float toLevel, float duration) {
    if (IsFadingOut()) m_IsPauseAfterFadeOut = false;
    StartFade(EFade::In, toLevel, duration);
}

void MusicPlayModule::FadeOut(float duration) {
    // Restarting would set the timer back and draw out the ending with each call.
    if (!IsFadingOut()) StartFade(EFade::Out, 0, duration);
}

void MusicPlayModule::RefreshMusicVolume() {
    Source().SetVolume(m_MusicVolumeCurrent * SaveManager::Instance()->SettingsMusicVolume());
}

void MusicPlayModule::StartFade(EFade fade, float toLevel, float duration) {
    m_Fade = fade;
    // Turning round halfway, say at level 0.4, goes on from 0.4 without a jump.
    m_MusicFadeStart = m_MusicVolumeCurrent;
    m_MusicFadeEnd = toLevel;
    m_MusicFadeTimer = 0;
    m_MusicFadeDuration = duration;
    SetOn(true);
}

void MusicPlayModule::FinishFadeOut() {
    if (std::exchange(m_IsPauseAfterFadeOut, false)) return Pause();
    Stop();
}
