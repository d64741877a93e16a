/*
 * Both ways of asking lead to MusicManager::SetTrack with looping on, and the automatic one gives
 * way to the scene's own call.
 */
#include "game/core/sound/set_music_track.h"

#include "game/core/context/tuner.h"
#include "game/core/sound/music_manager.h"

COMPONENT(SetMusicTrack, Component, sceneType, autoPlay, fadeIn, Play)

void SetMusicTrack::OnStart() {
    if (autoPlay) PlaySoon();
}

void SetMusicTrack::Play() {
    MusicManager::Instance()->SetTrack(sceneType, fadeIn, true);
    m_IsPlaying = true;
}

Routine SetMusicTrack::PlaySoon() {
    co_await RealSeconds(Tuner::Instance()->audioFadeDurationMin);
    // Play may have been called during the wait.
    if (!m_IsPlaying) Play();
}
