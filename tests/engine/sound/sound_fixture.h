#pragma once

#include <numbers>

#include "engine/sound/audio_source.h"
#include "tests/driver/engine_test.h"
#include "tests/driver/recording.h"

// A running engine, and tones to play in it.
class SoundFixture : public EngineTest {
protected:
    // At its top from the first frame on, so that its onset is plain and a cut anywhere would click.
    static Recording Wave(double hertz, double seconds, float amplitude) {
        Recording wave;
        for (int i = 0; i < seconds * AudioRate; ++i) {
            wave.left.push_back(amplitude * float(std::cos(2 * std::numbers::pi * hertz * i / AudioRate)));
        }
        wave.right = wave.left;
        return wave;
    }

    Asset<AudioSample> AsSample(std::string_view flacBytes) {
        const std::string name = Join("tone_", ++m_Samples);
        player.WriteContent(name + ".flac", flacBytes);
        return Asset<AudioSample>::Find(name);
    }

    Asset<AudioSample> Tone(double hertz, double seconds, float amplitude = 0.5f) {
        return AsSample(Wave(hertz, seconds, amplitude).AsFlac());
    }

    static AudioSource& SourceOf(Asset<AudioSample> sample) {
        AudioSource& source = Object::Create("Source").AddComponent<AudioSource>();
        source.SetSample(std::move(sample));
        return source;
    }

    Recording Listen(float seconds) {
        SoundRecorder recorder;
        player.Wait(seconds);
        return recorder.Take();
    }

private:
    int m_Samples = 0;
};
