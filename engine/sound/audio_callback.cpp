/*
 * Enters a callback into the output's mixer once its stage and function are set, and removes it on
 * destruction.
 */
#include "engine/sound/audio_callback.h"

#include "engine/sound/mixing/audio_output.h"

AudioCallback::AudioCallback(EAudioStage stage, std::function<void(const AudioBuffer&)> function)
    : m_Stage(stage), m_Function(std::move(function)) {
    AudioOutput::Get().mixer.AddCallback(*this);
}

AudioCallback::~AudioCallback() { AudioOutput::Get().mixer.RemoveCallback(*this); }
