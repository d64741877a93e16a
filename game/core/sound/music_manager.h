#pragma once

#include "game/core/sound/music_play_module.h"

// The background music: a track for each type of scene, on several players, so that one can fade while the next begins.
// Levels are factors, durations real seconds. All that names no player acts on the latest.
class MusicManager : public SingletonComponent<MusicManager> {
public:
    struct Track {
        ESceneType type = ESceneType::Core;
        std::vector<Asset<AudioSample>> clip;  // one is drawn each time
    };

    std::vector<Ref<MusicPlayModule>> musicPlayModules;
    std::vector<Track> tracks;
    float sceneVolumeSplash = 1, sceneVolumeWelcome = 1, sceneVolumeHub = 1, sceneVolumeMap = 1, sceneVolumePuzzle = 1;
    float silentVolume = 0.08f;           // under previews
    float musicFadeSilentVolume = 1.35f;  // the duration of the way there and back
    float musicFadeInDuration = 0.5f, musicFadeOutDuration = 0.25f;
    float sceneSwitchFadeDuration = 1.4f;  // longer than a switch takes, so that the next track begins in this one's tail

    // It fades in only over music that was playing. The track that is on never restarts: fading out or paused, it comes back.
    void SetTrack(ESceneType sceneType, bool fadeIn, bool loop);

    void MusicFadeIn() { MusicFadeIn(musicFadeInDuration); }
    void MusicFadeIn(float duration);  // from silence
    void MusicFadeInFromCurrent(float duration);
    void MusicFadeOut() { MusicFadeOut(musicFadeOutDuration); }
    void MusicFadeOut(float duration) { Current().FadeOut(duration); }
    void FadeOutForSceneSwitch(bool isPauseAfter);  // which no fade-in undoes, only a scene that asks for this track
    void SetPauseAfterFadeOut(bool isPause) { Current().SetPauseAfterFadeOut(isPause); }  // in place of the stop
    void SilenceMusicVolume() { Current().SetLevel(0); }

    void Continue() { Current().Continue(); }
    void FadeInFromPause(float duration);
    Routine OnFadeInFromPause();  // after a full-screen break: a breath later

    // ---- The level that fade-ins aim at. What is playing follows only through a fade.
    void EnableSilentVolume(bool enable, bool isFadeIn, bool isFastFade = false);  // off: the present scene's again
    void SetSilentVolume() { m_MusicVolumeMax = silentVolume; }
    void SetSceneVolume(ESceneType scene);
    void RefreshMusicVolume();  // after the player's setting has changed

    bool IsMusicPlaying() const;  // any player, and not on its way out
    bool IsMusicFading() const;
    bool IsPaused() const { return Current().IsMusicPaused(); }
    ESceneType CurrentlyPlaying() const { return Current().CurrentlyPlaying(); }
    float CurrentVolume() const { return Current().Source().Volume(); }

protected:
    void OnCreate() override;

private:
    MusicPlayModule& Current() const { return *musicPlayModules[m_CurrentAudioSourceIndex]; }
    void BringBackTrack();
    void RetireCurrent();
    size_t QuietestOther() const;

    float m_MusicVolumeMax = 1;
    size_t m_CurrentAudioSourceIndex = 0;
    bool m_IsLeavingScene = false;
};
