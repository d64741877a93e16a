#pragma once

#include "engine/sound/audio_source.h"

// A thing beside the river that plays a rhythm of its own when it is tapped. It needs an AudioSource, and a sprite below it.
class RiverRhythmPlayback : public Component {
public:
    std::vector<int> solution;  // the sample of each beat
    std::vector<Asset<AudioSample>> samples;

    void OnColliderTouchUp(Object* clicker);

private:
    Routine Play();
    Routine Pulse();

    bool m_IsPlaying = false;
};
