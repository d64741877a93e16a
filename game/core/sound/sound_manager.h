#pragma once

#include "engine/drawing/animation/curve.h"
#include "engine/sound/audio_source.h"
#include "game/types/core_types.h"

// Plays the game's short sounds, each over whatever sounds already, and owns the master level.
class SoundManager : public SingletonComponent<SoundManager> {
public:
    using Clip = Asset<AudioSample>;
    using Clips = std::vector<Clip>;

    float masterVolumeMax = 0, masterVolumeMin = -80;  // decibels
    MixerGroup soundMixerGroupSoundEffects;
    Curve soundFadeInCurve, soundFadeOutCurve;
    float soundFadeInDuration = 1.5f, soundFadeOutDuration = 0.75f;  // game time

    float puzzleSoundEffectVolume = 0.2f;  // of the calls of the bird and the creatures
    float soloWalkSoundMin = 0.2f, soloWalkSoundMax = 0.45f, landingVolumeMax = 1;

    Clip soundUnlock, soundPurchase, soundRewardGold, soundMapLevelUnlock, soundPuzzlePerfect, soundConfettiPop;
    Clip soundWaterSplash, soundPlayerLevelUp, soundBirdieTweet, soundBirdieFrustrated;
    Clip soundTutorialTapDown, soundTutorialTapDrag, soundTutorialTapRelease;
    Clips soundLevelCompletePopUp;                                                          // by stars
    Clips soundHeartLost, soundGetPuzzlePiece, soundBirdieLanding, soundBirdieShortTweets;  // one is drawn each time

    // ---- Rewards. A volume is a factor.
    void PlaySoundUnlock() { PlaySoundUnlock(1); }
    void PlaySoundUnlock(float volume) { Play(soundUnlock, volume); }
    void PlaySoundPurchase() { Play(soundPurchase); }
    void PlaySoundRewardGold() { Play(soundRewardGold); }
    void PlaySoundRewardItem() { PlaySoundLevelCompletePopUp(3); }
    void PlaySoundMapLevelUnlock() { Play(soundMapLevelUnlock); }
    void PlaySoundLevelCompletePopUp(int starCount);
    void PlaySoundPlayerLevelUp() { Play(soundPlayerLevelUp); }
    void PlaySoundGetPuzzlePiece() { PlaySoundGetPuzzlePiece(1); }
    void PlaySoundGetPuzzlePiece(float volume) { Play(AnyOf(soundGetPuzzlePiece), volume); }
    void PlaySoundGetPuzzlePiece(AudioSource& source, float volume) { source.PlayOneShot(AnyOf(soundGetPuzzlePiece), volume); }

    // ---- In a puzzle
    void PlaySoundPuzzlePerfect() { Play(soundPuzzlePerfect, 1.4f); }
    void PlaySoundConfettiPop() { Play(soundConfettiPop, 1.5f); }
    void PlaySoundWaterSplash(float volume) { Play(soundWaterSplash, volume); }
    void PlaySoundWaterSplashQuiet() { PlaySoundWaterSplash(Random::Float(0.25f, 0.5f)); }
    void PlaySoundHeartLost() { Play(AnyOf(soundHeartLost)); }

    // ---- The bird, and the creatures, who have its voice but lower
    void PlaySoundBirdieTweet() { Play(soundBirdieTweet, puzzleSoundEffectVolume); }
    void PlaySoundBirdieFrustrated() { Play(soundBirdieFrustrated, puzzleSoundEffectVolume); }
    void PlaySoundBirdieShortTweets() { Play(AnyOf(soundBirdieShortTweets), puzzleSoundEffectVolume); }
    void PlaySoundBirdieLanding(float volume) { Play(AnyOf(soundBirdieLanding), volume); }
    void PlayInPlaceOf(const AudioSource& source, float volume);  // for one that is about to be hidden
    void PlayHubSpinWheelSoloTweet() { Play(AnyOf(soundBirdieShortTweets), 0.1f); }
    void PlaySoundNpcTweet() { m_PuzzleNpcAudioSource->PlayOneShot(AnyOf(soundBirdieShortTweets), puzzleSoundEffectVolume); }
    void PlaySoundNpcLanding(float volume) { m_PuzzleNpcAudioSource->PlayOneShot(AnyOf(soundBirdieLanding), volume); }
    float GetRandomLandingVolume() const { return Random::Float(soloWalkSoundMin, soloWalkSoundMax); }  // of one step

    // ---- The tutorial's hand
    void PlaySoundTutorialTapDown() { PlaySoundTutorialTapDown(1); }
    void PlaySoundTutorialTapDown(float volume) { Play(soundTutorialTapDown, volume * HandVolume); }
    void PlaySoundTutorialTapDrag() { Play(soundTutorialTapDrag, HandVolume); }
    void PlaySoundTutorialTapRelease() { PlaySoundTutorialTapRelease(1); }
    void PlaySoundTutorialTapRelease(float volume) { Play(soundTutorialTapRelease, volume * HandVolume); }

    // ---- The groups' resting levels; each switch of the scene sets them
    void SetDefaultSequencerVolumes();
    void SetDefaultPuzzleVolumes();
    void SetDefaultSoundEffectVolume();

    // ---- The master level. Each of these ends a running fade. Every scene but the puzzle arrives at the full level.
    void SoundFadeOut();
    void SoundFadeIn();  // always from silence
    void MuteSound();
    void NormalizeSound();
    void ResetSoundFade() { SetOn(false); }  // the level stays where it is

protected:
    void OnCreate() override;
    void OnFrame() override;  // only during a fade

private:
    static constexpr float HandVolume = 0.45f;  // softer than the tune that it points at

    static Clip AnyOf(const Clips& clips);
    void Play(const Clip& clip, float volume = 1) { m_SoundEffectAudioSource->PlayOneShot(clip, volume); }
    AudioSource& AddSource(std::string_view name);
    void StartFade(float from, float to, float duration);
    void OnSceneStartLoading(ESceneType sceneType);
    void OnSceneFinishedLoading();

    Ref<AudioSource> m_SoundEffectAudioSource, m_PuzzleNpcAudioSource, m_BorrowedAudioSource;
    float m_SoundFadeStart = 0, m_SoundFadeEnd = 0, m_SoundFadeTimer = 0, m_SoundFadeDuration = 0;
};
