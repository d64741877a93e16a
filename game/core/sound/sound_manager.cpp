/*
 * Runs the master volume of the mixer and sets default levels as scenes change. Two scene events
 * drive it: the start of a load sets instrument and effect volumes for the scene to come, and its
 * end restores the master volume. Fades are stepped in OnFrame, which is on only while one runs,
 * and muting or normalizing ends a fade first. Single sounds go through sources of its own,
 * created in OnCreate.
 */
#include "game/core/sound/sound_manager.h"

#include "game/core/scenes/scene_launcher.h"
#include "game/music/instruments/instrument_manager.h"

namespace {
constexpr std::string_view MasterVolume = "masterVolume", EffectsVolume = "volumeSoundEffects";
constexpr float EffectsDecibels = -4;
constexpr float CreaturePitch = 0.65f;
}  // namespace

COMPONENT(SoundManager, Component, masterVolumeMax, masterVolumeMin, soundMixerGroupSoundEffects, soundFadeInCurve,
          soundFadeOutCurve, soundFadeInDuration, soundFadeOutDuration, puzzleSoundEffectVolume, soloWalkSoundMin,
          soloWalkSoundMax, landingVolumeMax, soundUnlock, soundPurchase, soundRewardGold, soundMapLevelUnlock,
          soundPuzzlePerfect, soundConfettiPop, soundWaterSplash, soundPlayerLevelUp, soundBirdieTweet, soundBirdieFrustrated,
          soundTutorialTapDown, soundTutorialTapDrag, soundTutorialTapRelease, soundLevelCompletePopUp, soundHeartLost,
          soundGetPuzzlePiece, soundBirdieLanding, soundBirdieShortTweets)

void SoundManager::OnCreate() {
    // Separate sources keep the pitches apart: the borrowed one takes on a new pitch with each
    // use, and the NPC one stays at CreaturePitch.
    m_SoundEffectAudioSource = &AddSource("Sound_Effect_Audio");
    m_BorrowedAudioSource = &AddSource("Borrowed_Audio");
    m_PuzzleNpcAudioSource = &AddSource("NPC_Audio");
    m_PuzzleNpcAudioSource->SetPitch(CreaturePitch);
    SceneLauncher::OnStartLoading().Add(this, &SoundManager::OnSceneStartLoading);
    SceneLauncher::OnFinishLoading().Add(this, &SoundManager::OnSceneFinishedLoading);
    SetOn(false);
}

void SoundManager::OnFrame() {
    m_SoundFadeTimer = std::min(m_SoundFadeTimer + Time::Delta(), m_SoundFadeDuration);
    // The target tells the direction. Comparing floats exactly is fine here, as SoundFadeOut
    // passes masterVolumeMin itself.
    const Curve& curve = m_SoundFadeEnd == masterVolumeMin ? soundFadeOutCurve : soundFadeInCurve;
    const float share = curve.Evaluate(m_SoundFadeTimer / m_SoundFadeDuration);
    AudioMixer::SetVolume(MasterVolume, Lerp(m_SoundFadeStart, m_SoundFadeEnd, share));
    // The timer is capped at the duration, so the last step lands on the target before the fade
    // ends.
    if (m_SoundFadeTimer == m_SoundFadeDuration) ResetSoundFade();
}

void SoundManager::OnSceneStartLoading(ESceneType sceneType) {
    // Scenes in neither group, such as the splash, leave the instruments as they were; the effects
    // volume is set again for all.
    if (sceneType == ESceneType::Hub || sceneType == ESceneType::Sequencer) SetDefaultSequencerVolumes();
    if (sceneType == ESceneType::Puzzle || IsMapScene(sceneType)) SetDefaultPuzzleVolumes();
    SetDefaultSoundEffectVolume();
}

// The puzzle does it itself, once its first puzzle is built.
void SoundManager::OnSceneFinishedLoading() {
    if (!SceneLauncher::IsPuzzle()) NormalizeSound();
}

void SoundManager::PlaySoundLevelCompletePopUp(int starCount) {
    // Two stars play the element at index 1; 0 stars, or more than there are sounds, play nothing.
    if (starCount >= 1 && starCount <= std::ssize(soundLevelCompletePopUp)) Play(soundLevelCompletePopUp[starCount - 1]);
}

void SoundManager::SetDefaultSequencerVolumes() {
    // Scenes can change while no InstrumentManager exists, and then there is nothing to set.
    if (const auto instruments = InstrumentManager::Instance()) instruments->SetSequencerVolumes();
}

void SoundManager::SetDefaultPuzzleVolumes() {
    if (const auto instruments = InstrumentManager::Instance()) instruments->SetPuzzleVolumes();
}

void SoundManager::SetDefaultSoundEffectVolume() { AudioMixer::SetVolume(EffectsVolume, EffectsDecibels); }

// Starts from what the mixer has now, so fading out in the middle of a fade-in makes no jump.
// SoundFadeIn, by contrast, begins at the minimum whatever was heard before.
void SoundManager::SoundFadeOut() { StartFade(*AudioMixer::Volume(MasterVolume), masterVolumeMin, soundFadeOutDuration); }
void SoundManager::SoundFadeIn() { StartFade(masterVolumeMin, masterVolumeMax, soundFadeInDuration); }

void SoundManager::MuteSound() {
    // A fade left running would overwrite the muted volume on its next frame.
    ResetSoundFade();
    AudioMixer::SetVolume(MasterVolume, masterVolumeMin);
}

void SoundManager::NormalizeSound() {
    ResetSoundFade();
    AudioMixer::SetVolume(MasterVolume, masterVolumeMax);
}

void SoundManager::StartFade(float from, float to, float duration) {
    m_SoundFadeStart = from;
    m_SoundFadeEnd = to;
    m_SoundFadeTimer = 0;
    m_SoundFadeDuration = duration;
    SetOn(true);
}

// An empty list gives an empty clip, so Random::OneOf is not asked to choose from nothing.
SoundManager::Clip SoundManager::AnyOf(const Clips& clips) { return clips.empty() ? Clip() : Random::OneOf(clips); }

void SoundManager::PlayInPlaceOf(const AudioSource& source, float volume) {
    // Pitch and sample come from the given source, but the volume is the caller's; the source
    // itself is left untouched.
    m_BorrowedAudioSource->SetPitch(source.Pitch());
    m_BorrowedAudioSource->PlayOneShot(source.Sample(), volume);
}

AudioSource& SoundManager::AddSource(std::string_view name) {
    // The new object is created under this one, and the component returned by reference belongs to
    // it.
    AudioSource& source = Object::Create(name, &Owner()).AddComponent<AudioSource>();
    source.SetGroup(soundMixerGroupSoundEffects);
    return source;
}
