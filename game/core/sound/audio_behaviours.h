#pragma once

#include "engine/sound/audio_source.h"

// Small ways for an object of a scene to sound, each through the AudioSource beside it.

// Plays one of its clips when it is told to.
class AudioClipSelector : public Component {
public:
    std::vector<Asset<AudioSample>> clips;

    void SetClipAndPlay(int clip);  // counts round and round
};

// Plays a sound, and then a stretch of it again and again.
class LoopingAudio : public Component {
public:
    Asset<AudioSample> sound;
    float volume = 0.7f;
    float loopStart = 0, loopEnd = 0;  // seconds; no end is the sound's own

protected:
    void OnStart() override;
    void OnFrame() override;
};

class PlayAudioAfterDelay : public Component {
public:
    Asset<AudioSample> clip;
    float delay = 0.1f;  // game time from its start

    Routine PlayAfterSeconds(float time);

protected:
    void OnStart() override { PlayAfterSeconds(delay); }
};

// Sets the volume by how far its object has sunk below `yFadeStart`; above that it leaves it alone.
class VolumeByPosition : public Component {
public:
    float yFadeStart = 0, yFadeEnd = 0;

protected:
    void OnFrame() override;
};

namespace AudioUtils {
float GetCollisionVolume(float magnitude);  // of an impact at that speed
}
