/*
 * Compares the engine's mixer with FluidSynth at 64 voices. The synthesiser has two parts: first
 * it renders the notes that become the engine's looping samples, then it holds the same keys
 * itself as the other side of the comparison. The times are returned only if FluidSynth really has
 * that many voices and the engine was heard.
 */
#include <fluidsynth.h>

#include <cstdio>
#include <cstdlib>

#include "engine/sound/audio_source.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"
#include "tests/driver/recording.h"

namespace {

constexpr int Voices = 64, LowestKey = 50;
// 32 keys, from 50 to 81.
constexpr int Keys = Voices / 2;  // the sound font takes a voice for each side of a note
constexpr int Clarinet = 71;      // holds its notes
constexpr int FramesOfSound = AudioRate / 4;

class Synthesiser {
public:
    // The settings are filled in before the synthesiser is made from them. Reverb and chorus are
    // off, so that it spends its time on the voices.
    Synthesiser() {
        fluid_settings_setnum(m_Settings, "synth.sample-rate", AudioRate);
        fluid_settings_setint(m_Settings, "synth.reverb.active", false);
        fluid_settings_setint(m_Settings, "synth.chorus.active", false);
        fluid_settings_setint(m_Settings, "synth.lock-memory", false);
        m_Synth = new_fluid_synth(m_Settings);
        fluid_synth_sfload(m_Synth, "/usr/share/sounds/sf2/FluidR3_GM.sf2", true);
        fluid_synth_set_interp_method(m_Synth, -1, FLUID_INTERP_4THORDER);
        fluid_synth_program_change(m_Synth, 0, Clarinet);
    }
    ~Synthesiser() {
        // The synthesiser was made from the settings, so it goes first.
        delete_fluid_synth(m_Synth);
        delete_fluid_settings(m_Settings);
    }

    void Press(int key) { fluid_synth_noteon(m_Synth, 0, key, 100); }
    // The buffer played here is thrown away, so the end of one note doesn't get into the recording
    // of the next.
    void Silence() { fluid_synth_all_sounds_off(m_Synth, 0), Play(AudioBufferFrames); }
    int VoiceCount() const { return fluid_synth_get_active_voice_count(m_Synth); }

    Recording Play(int frames) {
        Recording sound{.left = std::vector<float>(frames), .right = std::vector<float>(frames)};
        // Sound is made in pieces of the engine's buffer size, and the last may be shorter: with
        // buffers of 256, 600 frames would come as 256, 256 and 88.
        for (int at = 0; at < frames; at += AudioBufferFrames) {
            fluid_synth_write_float(m_Synth, std::min(AudioBufferFrames, frames - at), sound.left.data(), at, 1,
                                    sound.right.data(), at, 1);
        }
        return sound;
    }

private:
    fluid_settings_t* m_Settings = new_fluid_settings();
    fluid_synth_t* m_Synth;
};

// Both sides of the key below, as mono samples that have to be resampled.
void StartVoices(Player& player, Synthesiser& synthesiser, int key) {
    // The recorded note is a semitone too low, and the pitch of 1.05946 below, the twelfth root of
    // 2, raises it to the key. A pitch of 1 wouldn't need that resampling.
    synthesiser.Press(key - 1);
    const Recording note = synthesiser.Play(2 * AudioRate);
    synthesiser.Silence();
    for (const auto& [name, side] : {std::pair(Join("left_", key), note.left), std::pair(Join("right_", key), note.right)}) {
        player.WriteContent(name + ".flac", Recording{.left = side, .right = side}.AsFlac());
        AudioSource& source = Object::Create(name).AddComponent<AudioSource>();
        source.SetSample(Asset<AudioSample>::Load(name));
        source.SetPitch(1.05946f);
        // Looping keeps the voice sounding however often the measurement is repeated.
        source.SetLooping(true);
        source.Play();
    }
}

}  // namespace

// The time is that of a quarter of a second of sound.
BENCH(mixing64, 0.25) {
    Player player;
    Synthesiser synthesiser;
    for (int key = LowestKey; key < LowestKey + Keys; ++key) StartVoices(player, synthesiser, key);
    for (int key = LowestKey; key < LowestKey + Keys; ++key) synthesiser.Press(key);
    float heard = 0;
    const AudioCallback ear(EAudioStage::Listen, [&](const AudioBuffer& buffer) { heard = std::max(heard, buffer.samples[0]); });
    player.Frames();

    const Comparison times = Compare({[] { Audio::PlayOn(0.25); }}, {[&] { synthesiser.Play(FramesOfSound); }});
    // If the sound font didn't load or voices were dropped, the count is off. A silent engine
    // leaves the peak at 0. Either way the program ends with an error instead of a misleading
    // ratio.
    if (synthesiser.VoiceCount() != Voices || heard == 0) {
        std::fprintf(stderr, "mixing64 compares unlike things: FluidSynth plays %d voices\n", synthesiser.VoiceCount());
        std::exit(1);
    }
    return times;
}
