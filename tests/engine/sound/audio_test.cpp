/*
 * Tests the audio clock and what hangs on it: timed actions, callbacks in the mix, and the change
 * between a sound device and none. Without a device, engine frames move the clock, so times can be
 * compared exactly. With SDL's dummy driver another thread asks for sound in real time, so those
 * parts wait for a condition and share atomics. The last test checks the pitch measure itself.
 */
#include <SDL.h>

#include <atomic>
#include <thread>

#include "engine/sound/mixing/audio_output.h"
#include "tests/engine/sound/sound_fixture.h"

using testing::ElementsAre;

class AudioTest : public SoundFixture {
protected:
    // SDL's "dummy" driver asks for its buffers on a thread of its own, in real time.
    static void OpenDevice(const char* driver) {
        // SDL picks its driver when the audio subsystem starts, so it has to be shut down before
        // the hint can matter. The override priority also beats an environment variable.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_SetHintWithPriority("SDL_AUDIODRIVER", driver, SDL_HINT_OVERRIDE);
        AudioOutput::Get().OpenDevice();
    }

    bool PlayUntil(const std::function<bool()>& holds) {
        // Engine frames in a test pass faster than real time. The sleep before each check gives
        // the device's thread time to move the clock.
        return player.WaitUntil([&] { return std::this_thread::sleep_for(std::chrono::milliseconds(5)), holds(); });
    }
};

TEST_F(AudioTest, TheClockIsExactMixedOrNotAndRunsOnInAPause) {
    player.Frames(600);
    Time::Pause();
    Listen(0.5f);
    EXPECT_EQ(Audio::Time(), 10.5);
    player.StartEngine();
    EXPECT_EQ(Audio::Time(), 0);
}

TEST_F(AudioTest, TimedActionsRunInTheFrameOfTheirTime) {
    AudioSource &owner = SourceOf(nullptr), &doomed = SourceOf(nullptr);
    std::vector<std::string> ran;
    // Writes down the name with the number of the frame it ran in. The name is copied, as the
    // parameter is gone when the action runs.
    const auto note = [&](std::string name) { return [&, name] { ran.push_back(Join(name, RoundToInt(Audio::Time() * 60))); }; };
    AtAudioTime(owner, 0.1, note("b"));
    AtAudioTime(owner, 0.09, note("a"));
    // Its time is long past when it is added, yet it waits for the next frame instead of running
    // in the one under way, hence c7.
    AtAudioTime(owner, 0.1, [&] { AtAudioTime(owner, 0, note("c")); });
    AtAudioTime(owner, 0.1, note("cancelled")).Cancel();
    AtAudioTime(doomed, 0.1, note("destroyed"));
    doomed.Owner().Destroy();
    player.Wait(0.2f);
    // 0.09 seconds is 5.4 frames, so it runs in frame 6 with those of 0.1, but before them,
    // although it was added later.
    EXPECT_THAT(ran, ElementsAre("a6", "b6", "c7"));
}

TEST_F(AudioTest, CallbacksAddAfterTheMasterAndBeforeThoseWhoListen) {
    AudioMixer::SetVolume("masterVolume", AudioMixer::Silence);
    SoundRecorder recorder;
    const AudioCallback metronome(EAudioStage::Add, [](const AudioBuffer& buffer) {
        // Where sample 1000 of the whole recording lies within this buffer; outside the buffer
        // nothing is added. Samples of the channels alternate, so the index is multiplied by their
        // number.
        const int64_t frame = 1000 - std::llround(buffer.time * AudioRate);
        if (frame >= 0 && frame * buffer.channels < std::ssize(buffer.samples)) buffer.samples[frame * buffer.channels] += 2;
    });
    player.Frames(3);
    const Recording heard = recorder.Take();
    EXPECT_THAT(heard.Onsets(), ElementsAre(1000));
    // The silent master doesn't touch the added 2, but it is held to 1 before the listeners get
    // it.
    EXPECT_EQ(heard.Peak(), 1);
}

TEST_F(AudioTest, WithoutADeviceTimeGoesOn) {
    OpenDevice("none");
    EXPECT_TRUE(player.HasLogged("no sound device"));
    player.Wait(1);
    EXPECT_EQ(Audio::Time(), 1);
}

TEST_F(AudioTest, ADevicePlaysInTimeAndMayBePulledOut) {
    // Written on the device's thread and read on this one.
    std::atomic<int64_t> onset = -1;
    std::atomic<bool> isOnOtherThread = false;
    const AudioCallback ear(EAudioStage::Listen, [&, main = std::this_thread::get_id()](const AudioBuffer& buffer) {
        isOnOtherThread = std::this_thread::get_id() != main;
        const auto loud = std::ranges::find_if(buffer.samples, [](float value) { return value != 0; });
        // Just the first sound counts. Left and right alternate, so half the index is the frame.
        if (onset < 0 && loud != buffer.samples.end())
            onset = Recording::FrameAt(buffer.time) + (loud - buffer.samples.begin()) / 2;
    });
    AudioSource& source = SourceOf(Tone(440, 0.1));
    source.SetLooping(true);
    source.PlayAt(0.1234);
    player.Frames();
    OpenDevice("dummy");
    ASSERT_TRUE(PlayUntil([] { return Audio::Time() > 0.2; }));
    EXPECT_TRUE(Audio::HasDevice() && isOnOtherThread);
    EXPECT_EQ(onset, Recording::FrameAt(0.1234));
    SourceOf(Asset<AudioSample>::Load("music/hub")).Play();
    ASSERT_TRUE(PlayUntil([] { return Audio::Time() > 0.4; }));

    // As when it is pulled out, it plays no more and no other can be opened.
    for (SDL_AudioDeviceID id = 1; id < 16; ++id) SDL_CloseAudioDevice(id);
    // Without a driver that works, the engine can't open another device and has to carry the clock
    // on by itself.
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_SetHintWithPriority("SDL_AUDIODRIVER", "none", SDL_HINT_OVERRIDE);
    const double before = Audio::Time();
    player.Frames();
    const double pulled = Audio::Time();
    EXPECT_GT(pulled, before);
    EXPECT_TRUE(player.HasLogged("the sound device is gone"));
    // The looping tone and the music keep playing across the change.
    EXPECT_LT(Listen(1).LongestSilence(), 0.001);
    EXPECT_NEAR(Audio::Time(), pulled + 1, 1e-9);
}

// The listening tests of the whole game rest on this measure.
TEST_F(AudioTest, PitchIsMeasuredByTheFundamental) {
    for (const int key : {24, 45, 69, 96, 108}) {
        // The extra 0.05 of a semitone puts the note 5 cents above its key, which is the answer
        // expected below.
        const double hertz = 440 * std::exp2((key - 69 + 0.05) / 12);
        Recording note = Wave(hertz, 0.4, 0.2f);
        const Recording overtone = Wave(2 * hertz, 0.4, 0.4f);
        // The overtone is twice as loud as the fundamental and the note fades, as a struck string
        // might; the octave above must not be taken for the pitch.
        for (size_t i = 0; i < note.left.size(); ++i) note.left[i] = (note.left[i] + overtone.left[i]) * std::exp(-1e-4f * i);
        EXPECT_NEAR(note.CentsAbove(key), 5, 0.5) << key;
    }
    EXPECT_EQ(Listen(0.2f).Hertz(), 0);
}
