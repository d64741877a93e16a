/*
 * Scenes ask for music through SetTrack, which sends the latest player into a fade-out, moves on
 * to the quietest other one and starts a random clip there. If the track asked for is still the
 * latest, it is brought back instead. Scene changes set the level that later fade-ins aim at, and
 * a flag set by FadeOutForSceneSwitch blocks fade-ins during that fade until SetTrack clears it.
 * At least two players are needed, since the one chosen is stopped before it is used.
 */
#include "game/core/sound/music_manager.h"

#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/set_music_track.h"
#include "game/core/startup/loading_step.h"

using MusicTrack = MusicManager::Track;
RECORD(MusicTrack, type, clip)
COMPONENT(MusicManager, Component, musicPlayModules, tracks, sceneVolumeSplash, sceneVolumeWelcome, sceneVolumeHub,
          sceneVolumeMap, sceneVolumePuzzle, silentVolume, musicFadeSilentVolume, musicFadeInDuration, musicFadeOutDuration,
          sceneSwitchFadeDuration)

namespace {
constexpr float FastFadeDuration = 0.1f;
constexpr float BreathAfterBreak = 0.15f;  // seconds of game time

const LoadingStepRow startSplashMusic({.state = ELoadingState::PlayerSignIn,
                                       .finish = [] { MusicManager::Instance()->SetTrack(ESceneType::Splash, false, false); }});
}  // namespace

void MusicManager::OnCreate() {
    SetSceneVolume(ESceneType::Splash);
    SceneLauncher::OnStartLoading().Add(this, &MusicManager::SetSceneVolume);
    // A screen that is left the moment it arrives starts its track after the cover has asked for the fade.
    SceneLauncher::OnFinishLoading().Add(this, [this] {
        if (!SetMusicTrack::Instance() && Current().IsMusicPlaying()) MusicFadeOut();
    });
}

void MusicManager::SetTrack(ESceneType sceneType, bool fadeIn, bool loop) {
    // Cleared before BringBackTrack, whose fade-in would otherwise be refused while the track is
    // fading out.
    m_IsLeavingScene = false;
    if (CurrentlyPlaying() == sceneType) return BringBackTrack();
    // Read before RetireCurrent, which moves Current() to another player. A track already fading
    // out doesn't count as playing, so after a scene switch the new one starts at full level even
    // with fadeIn set.
    const bool isCrossFade = fadeIn && Current().IsMusicPlaying();
    RetireCurrent();

    const auto track = std::ranges::find(tracks, sceneType, &Track::type);
    // A scene without a clip still retires the old track, so it ends in silence.
    if (track == tracks.end() || track->clip.empty()) return;
    Current().Play(sceneType, Random::OneOf(track->clip), loop, isCrossFade ? 0 : m_MusicVolumeMax);
    if (isCrossFade) MusicFadeInFromCurrent(musicFadeInDuration);
}

void MusicManager::BringBackTrack() {
    if (IsPaused()) {
        // A paused track has no level worth keeping, so it rises from silence, and quickly.
        FadeInFromPause(Tuner::Instance()->audioFadeDurationMin);
    } else if (Current().IsFadingOut()) {
        MusicFadeInFromCurrent(musicFadeInDuration);
    }
}

// A track that is no longer the latest never comes back, so it isn't kept paused.
void MusicManager::RetireCurrent() {
    Current().SetPauseAfterFadeOut(false);
    if (Current().Source().IsPlaying()) {
        // A fade-out that is already running keeps its own pace: the 1.4 seconds of a scene switch
        // are not cut to 0.25.
        MusicFadeOut();
    } else {
        // Also forgets a paused track, which would otherwise keep its type and its paused state.
        Current().Stop();
    }
    m_CurrentAudioSourceIndex = QuietestOther();
    // With every other player still sounding, this cuts off the faintest tail.
    Current().Stop();
}

size_t MusicManager::QuietestOther() const {
    const auto heard = [this](size_t index) {
        const AudioSource& source = musicPlayModules[index]->Source();
        return source.IsPlaying() ? source.Volume() : 0;
    };
    // The search starts at the next player and moves only to a strictly quieter one, so ties stay
    // there. With player 0 current, 1 heard at 0.3 and 2 stopped, it picks 2.
    size_t quietest = (m_CurrentAudioSourceIndex + 1) % musicPlayModules.size();
    for (size_t index = 0; index < musicPlayModules.size(); ++index) {
        if (index != m_CurrentAudioSourceIndex && heard(index) < heard(quietest)) quietest = index;
    }
    return quietest;
}

void MusicManager::MusicFadeIn(float duration) {
    SilenceMusicVolume();
    MusicFadeInFromCurrent(duration);
}

// A screen that closes during the switch asks for its music back, which must not follow the player into a puzzle.
void MusicManager::MusicFadeInFromCurrent(float duration) {
    if (!m_IsLeavingScene || !Current().IsFadingOut()) Current().FadeIn(m_MusicVolumeMax, duration);
}

void MusicManager::FadeOutForSceneSwitch(bool isPauseAfter) {
    m_IsLeavingScene = true;
    MusicFadeOut(sceneSwitchFadeDuration);
    // Set even where a fade-out was already running, so that one ends in a pause as well.
    if (isPauseAfter) SetPauseAfterFadeOut(true);
}

void MusicManager::FadeInFromPause(float duration) {
    // The level drops to 0 before the sound resumes; the other way round, a moment at the old
    // level could be heard.
    MusicFadeIn(duration);
    Continue();
}

Routine MusicManager::OnFadeInFromPause() {
    SilenceMusicVolume();
    Continue();
    co_await Seconds(BreathAfterBreak);
    MusicFadeIn();
}

void MusicManager::EnableSilentVolume(bool enable, bool isFadeIn, bool isFastFade) {
    if (enable) {
        SetSilentVolume();
    } else {
        // Takes the level from the scene type, so any level set by hand in between is lost.
        SetSceneVolume(SceneLauncher::CurrentSceneType());
    }
    if (isFadeIn) MusicFadeInFromCurrent(isFastFade ? FastFadeDuration : musicFadeSilentVolume);
}

void MusicManager::SetSceneVolume(ESceneType scene) {
    switch (scene) {
        case ESceneType::Splash: m_MusicVolumeMax = sceneVolumeSplash; break;
        case ESceneType::WelcomeScreen: m_MusicVolumeMax = sceneVolumeWelcome; break;
        case ESceneType::Hub: m_MusicVolumeMax = sceneVolumeHub; break;
        case ESceneType::Puzzle: m_MusicVolumeMax = sceneVolumePuzzle; break;
        default: m_MusicVolumeMax = IsMapScene(scene) ? sceneVolumeMap : 1;
    }
}

void MusicManager::RefreshMusicVolume() {
    for (const Ref<MusicPlayModule>& module : musicPlayModules) module->RefreshMusicVolume();
}

bool MusicManager::IsMusicPlaying() const {
    return std::ranges::any_of(musicPlayModules, [](const auto& module) { return module->IsMusicPlaying(); });
}

bool MusicManager::IsMusicFading() const {
    return std::ranges::any_of(musicPlayModules, [](const auto& module) { return module->IsMusicFading(); });
}
