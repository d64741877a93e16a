/*
 * Each component here works through the AudioSource beside it, on request, after a wait or by
 * checking every frame, while the collision helper turns an impact speed into a volume through the
 * Tuner's curve.
 */
#include "game/core/sound/audio_behaviours.h"

#include "game/core/context/tuner.h"

COMPONENT(AudioClipSelector, Component, clips, SetClipAndPlay)
COMPONENT(LoopingAudio, Component, sound, volume, loopStart, loopEnd)
COMPONENT(PlayAudioAfterDelay, Component, clip, delay)
COMPONENT(VolumeByPosition, Component, yFadeStart, yFadeEnd)

void AudioClipSelector::SetClipAndPlay(int clip) {
    // With 3 clips, 4 plays the one at index 1; the empty check also keeps the modulo from
    // dividing by zero.
    if (clip >= 0 && !clips.empty()) Get<AudioSource>()->PlayOneShot(clips[clip % clips.size()]);
}

void LoopingAudio::OnStart() {
    AudioSource& source = *Get<AudioSource>();
    source.SetVolume(volume);
    source.SetSample(sound);
    source.Play();
    // The length belongs to the sample, so this has to follow SetSample.
    if (loopEnd <= 0) loopEnd = source.SampleLength();
}

void LoopingAudio::OnFrame() {
    AudioSource& source = *Get<AudioSource>();
    // A sound that has run out by itself is also sent back to loopStart.
    if (source.IsPlaying() && source.Position() <= loopEnd) return;
    source.Stop();
    source.SetPosition(loopStart);
    source.Play();
}

Routine PlayAudioAfterDelay::PlayAfterSeconds(float time) {
    co_await Seconds(time);
    Get<AudioSource>()->PlayOneShot(clip);
}

void VolumeByPosition::OnFrame() {
    const float depth = yFadeStart - Owner().Position().y;
    if (depth > 0) Get<AudioSource>()->SetVolume(1 - (yFadeEnd - yFadeStart) / depth);
}

float AudioUtils::GetCollisionVolume(float magnitude) {
    const Tuner& tuner = *Tuner::Instance();
    return tuner.collisionVolumeCurve.Evaluate(std::min(magnitude / tuner.maxCollisionMagnitude, 1.f));
}
