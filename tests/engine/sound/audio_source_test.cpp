/*
 * Plays computed tones through audio sources and measures the recording against what arithmetic
 * predicts: onsets to the sample, pitch, loudness, gaps and clicks. Tones are cosines and begin at
 * their top, so a start is plain to see and a careless cut makes a jump. Most tests give their
 * orders, let engine frames pass while a recorder listens, and take the recording. Audio time
 * moves with those frames, 1/60 second each, which lets the expected numbers be exact.
 */
#include "tests/engine/sound/sound_fixture.h"

using testing::ElementsAre;
using AudioSourceTest = SoundFixture;

TEST_F(AudioSourceTest, SixteenthsStayExactToTheSampleThroughStalls) {
    // At 185 beats a minute a sixteenth lasts about 0.081 seconds. Eight sources therefore come
    // round after 0.65, which is longer than the look-ahead plus a tick of 0.02, so none is queued
    // anew while it still has to play.
    constexpr double Sixteenth = 60.0 / 185 / 4, LookAhead = 0.5;
    const auto tick = Tone(1000, 0.02);
    std::vector<AudioSource*> pool;
    for (int i = 0; i < 8; ++i) pool.push_back(&SourceOf(tick));

    SoundRecorder recorder;
    std::vector<int64_t> wanted;
    for (int frame = 0; frame < 600; ++frame) {
        // Queues whatever falls within the look-ahead. The count of wanted onsets is also the
        // number of the next tick, so the push at the end moves the time on.
        for (double time; (time = 0.1 + wanted.size() * Sixteenth) < Audio::Time() + LookAhead;) {
            // The changing pitch alters how fast a tick is read but must leave its onset alone.
            pool[wanted.size() % 8]->SetPitch(1 + 0.05946f * float(wanted.size() % 3));
            pool[wanted.size() % 8]->PlayAt(time);
            wanted.push_back(Recording::FrameAt(time));
        }
        player.Frames();
        // A stall of 0.3 seconds stays below the look-ahead of 0.5, so the ticks that fall into it
        // are already queued.
        if (frame % 100 == 50) player.Stall(0.3), player.Frames();
    }
    // The loop runs 600 frames and another one after each of the six stalls, at frames 50, 150 and
    // so on to 550: 10.1 + 1.8 = 11.9 seconds.
    EXPECT_DOUBLE_EQ(Audio::Time(), 606 / 60.0 + 6 * 0.3);
    // Lets the ticks that are still queued be heard before they are counted.
    player.Wait(1);
    EXPECT_EQ(recorder.Take().Onsets(), wanted);
}

TEST_F(AudioSourceTest, AStartBetweenTwoSamplesKeepsItsFraction) {
    SourceOf(Tone(1000, 0.2)).PlayAt(100.25 / AudioRate);
    const Recording heard = Listen(0.1f);
    for (int i = 110; i < 4000; ++i) {
        // Starting at sample 100 instead of 100.25 would shift the phase by a quarter sample. At
        // 48,000 samples a second that is an error of up to 0.016, far more than is allowed here.
        ASSERT_NEAR(heard.left[i], 0.5 * std::cos(2 * std::numbers::pi * 1000 * (i - 100.25) / AudioRate), 3e-4) << i;
    }
}

TEST_F(AudioSourceTest, APastTimePlaysTheWholeSampleAtOnce) {
    player.Wait(1);
    SourceOf(Tone(1000, 0.1)).PlayAt(0.95);
    const Recording heard = Listen(0.25f);
    EXPECT_THAT(heard.Onsets(), ElementsAre(AudioRate));
    // Of 0.25 seconds the tone fills 0.1. Had the 0.05 that were missed been skipped, the silence
    // would be 0.2.
    EXPECT_NEAR(heard.LongestSilence(), 0.15, 0.0002);
}

TEST_F(AudioSourceTest, PitchSetsFrequencyAndLength) {
    for (const float pitch : {1.f, 0.94054f, 0.65f, 2.f, -1.5f}) {
        SCOPED_TRACE(pitch);
        AudioSource& source = SourceOf(Tone(440, 0.5));
        source.SetPitch(pitch);
        source.Play();
        const double start = Audio::Time(), length = 0.5 / std::abs(pitch);
        SoundRecorder recorder;
        ASSERT_TRUE(player.WaitUntil([&] { return !source.IsPlaying(); }));
        // The end is noticed in the first frame after it, so up to 1/60 late. The middle of that
        // span is 1/120, and the tolerance is a hair more than half of it.
        EXPECT_NEAR(Audio::Time(), start + length + 1 / 120.0, 1 / 119.0);
        player.Wait(0.1f);
        const Recording heard = recorder.Take();
        // Key 69 is 440 Hz, so a pitch of 2 gives 1200 cents; a negative pitch sounds as high as
        // its positive twin.
        EXPECT_NEAR(heard.CentsAbove(69), 1200 * std::log2(std::abs(pitch)), 0.2);
        EXPECT_NEAR(heard.Seconds() - heard.LongestSilence(), length, 0.0005);
    }
}

TEST_F(AudioSourceTest, ANegativePitchPlaysFromTheEnd) {
    Recording leftThenRight = Wave(440, 0.2, 0.5f);
    // Silences the first half on the right and the last half on the left, so the channel that is
    // heard tells which end is playing.
    std::fill_n(leftThenRight.right.begin(), AudioRate / 10, 0);
    std::fill_n(leftThenRight.left.rbegin(), AudioRate / 10, 0);
    AudioSource& source = SourceOf(AsSample(leftThenRight.AsFlac()));
    source.SetPitch(-1);
    source.Play();
    const Recording heard = Listen(0.05f);
    EXPECT_EQ(std::ranges::max(heard.left), 0);
    EXPECT_NEAR(std::ranges::max(heard.right), 0.5, 0.01);
    // Backwards from 0.2, after 0.05 seconds.
    EXPECT_NEAR(source.Position(), 0.15, 1e-9);
}

TEST_F(AudioSourceTest, NoChangeClicks) {
    const std::pair<const char*, void (*)(AudioSource&)> changes[] = {
        {"stop", [](AudioSource& source) { source.Stop(); }},
        {"pause", [](AudioSource& source) { source.Pause(); }},
        {"off", [](AudioSource& source) { source.SetOn(false); }},
        {"inactive", [](AudioSource& source) { source.Owner().SetActive(false); }},
        {"destroyed", [](AudioSource& source) { source.Owner().Destroy(); }},
        {"queued anew", [](AudioSource& source) { source.PlayAt(Audio::Time() + 9); }},
        {"volume", [](AudioSource& source) { source.SetVolume(0); }},
        {"end of the sample", [](AudioSource& source) { source.SetPosition(0.9876); }},
        {"master", [](AudioSource&) { AudioMixer::SetVolume("masterVolume", AudioMixer::Silence); }},
    };
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        // 240 Hz makes four whole waves in a frame of 1/60 second, so each change comes at the
        // worst moment for a click.
        AudioSource& source = SourceOf(Tone(240, 1));  // at its top whenever a frame begins
        source.Play();
        player.Frames(3);
        SoundRecorder recorder;
        player.Frames();
        change(source);
        const double changed = Audio::Time();
        player.Frames(3);
        const Recording heard = recorder.Take();
        EXPECT_GT(heard.Peak(), 0.49);
        EXPECT_LT(heard.LargestClick(), 0.01);
        EXPECT_EQ(heard.Between(changed + 0.015, changed + 1).Peak(), 0);
    }
}

// As a looping instrument does it, with lengths in single precision.
TEST_F(AudioSourceTest, TwoSourcesInTurnLoopWithoutASeam) {
    constexpr float LoopStart = 0.5157f;
    // Puts 62 whole waves between the loop's start and the end of the tone, so that the phase fits
    // where one source takes over from the other.
    constexpr double Length = 0.8, Hertz = 62 / (Length - LoopStart);
    for (const float pitch : {1.f, 1.05946f, 0.94054f}) {
        SCOPED_TRACE(pitch);
        const auto tone = Tone(Hertz, Length);
        AudioSource* pair[] = {&SourceOf(tone), &SourceOf(tone)};
        for (AudioSource* source : pair) source->SetPitch(pitch);
        // Lies between two frames, so the start has to be placed within a buffer.
        const double start = Audio::Time() + 0.0123;
        double next = start + float(tone->Length()) / pitch;
        pair[0]->PlayAt(start);
        pair[1]->SetPosition(LoopStart);
        pair[1]->PlayAt(next);
        // A queued source keeps the position it was given until its time comes.
        EXPECT_FLOAT_EQ(pair[1]->Position(), LoopStart);

        SoundRecorder recorder;
        // Whichever source has finished is queued behind the one now playing, then the turn
        // passes. The continue still runs a frame, as that is part of the loop's step.
        for (int frame = 0, turn = 0; frame < 180; ++frame, player.Frames()) {
            if (pair[turn]->IsPlaying()) continue;
            pair[turn]->SetPosition(LoopStart);
            pair[turn]->PlayAt(next += (float(tone->Length()) - LoopStart) / pitch);
            turn = 1 - turn;
        }
        const Recording heard = recorder.Take();
        for (int64_t i = 1000; i < std::ssize(heard.left); ++i) {
            // Compared with one unbroken cosine from the start on, so any gap, overlap or drift
            // between the turns adds up and shows.
            const double seconds = double(heard.firstFrame + i) / AudioRate - start;
            ASSERT_NEAR(heard.left[i], 0.5 * std::cos(2 * std::numbers::pi * Hertz * pitch * seconds), 0.002) << seconds;
        }
        for (AudioSource* source : pair) source->Stop();
    }
}

TEST_F(AudioSourceTest, ALoopGoesRoundUntilItIsSwitchedOff) {
    // Twenty whole waves, so the end runs into the beginning without a jump.
    AudioSource& source = SourceOf(Tone(200, 0.1));
    source.SetLooping(true);
    source.Play();
    EXPECT_LT(Listen(0.45f).LargestClick(), 0.001);
    source.SetLooping(false);
    // Switched off at 0.45, the round under way still plays to 0.5. That leaves 0.2 of these 0.25
    // seconds silent.
    EXPECT_NEAR(Listen(0.25f).LongestSilence(), 0.2, 0.0005);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioSourceTest, AQueuedSourcePlaysUntilItIsCancelled) {
    AudioSource &kept = SourceOf(Tone(440, 0.1)), &dropped = SourceOf(Tone(440, 0.1));
    kept.PlayAt(0.2, {"Piano", 30, 4, 1});
    // A source holds one queued start, so this replaces the one at 0.2.
    kept.PlayAt(0.5, {"Piano", 36, 4, 2});
    dropped.PlayAt(0.3, {"Piano", 40, 4, 1});
    player.Frames(3);
    EXPECT_TRUE(dropped.IsPlaying());
    EXPECT_EQ(dropped.Position(), 0);

    kept.SetVolume(0.6f);
    // Switching off drops the queued start, playing while off does nothing, and switching on again
    // brings neither back.
    dropped.SetOn(false);
    dropped.Play();
    dropped.SetOn(true);
    EXPECT_FALSE(dropped.IsPlaying());
    const Recording heard = Listen(1);
    EXPECT_THAT(heard.Onsets(), ElementsAre(AudioRate / 2));
    // The tone's 0.5 times the volume of 0.6, which was set after queuing.
    EXPECT_NEAR(heard.Peak(), 0.3, 0.001);

    const auto notes = SoundLog::Notes();
    ASSERT_EQ(notes.size(), 1);
    // The log has the note that was heard, with the volume it had by then, and neither the
    // replaced nor the dropped one.
    EXPECT_EQ(std::tuple(notes[0].time, notes[0].note, notes[0].volume, notes[0].owner), std::tuple(0.5, 36, 0.6f, 2));
}

TEST_F(AudioSourceTest, OneShotsOverlapAndFollowSourceAndGroups) {
    player.LoadObjects(R"([{"name": "Effects", "AudioSource": {"group": "Sound Effects", "volume": 0.5}}])");
    AudioSource& source = player.Find<AudioSource>("Effects");
    const auto tone = Tone(440, 2, 0.2f);
    source.PlayOneShot(tone, 1.5f);
    source.PlayOneShot(tone);
    source.PlayOneShot(nullptr);
    // Both shots run in step, so their volumes add up to 2.5, times the source's 0.5. The root of
    // 2 turns a sine's peak into its level, about -15 dB.
    const double level = 20 * std::log10(0.2 * 2.5 * 0.5 / std::sqrt(2));
    EXPECT_NEAR(Listen(0.25f).Level(), level - 4, 0.05);

    AudioMixer::SetVolume("masterVolume", -6);
    // Belongs to another group, so it must not show in the level below, where just the master's 6
    // dB are added to the 4 from before.
    AudioMixer::SetVolume("volumeDrumPop", -20);
    // Shots that are already sounding follow the source's pitch as well.
    source.SetPitch(0.5f);
    player.Frames();
    const Recording heard = Listen(0.25f);
    EXPECT_NEAR(heard.Level(), level - 10, 0.05);
    EXPECT_NEAR(heard.Hertz(), 220, 0.1);
    EXPECT_EQ(AudioMixer::Volume("masterVolume"), -6);
    EXPECT_EQ(AudioMixer::Volume("nothing"), std::nullopt);
}

TEST_F(AudioSourceTest, AnUnknownGroupOrSampleIsAFault) {
    player.LoadObjects(R"([{"name": "Owl", "AudioSource": {"group": "Hoots", "sample": "sounds/hoot"}}])");
    EXPECT_THAT(player.TakeFaults(), ElementsAre(testing::HasSubstr("Owl:AudioSource.group: unknown mixer group \"Hoots\""),
                                                 testing::HasSubstr("sounds/hoot")));
}

TEST_F(AudioSourceTest, AllOf256AreHeardAndTheLimiterKeepsThemClean) {
    const auto tone = Tone(220, 2, 0.5f);
    std::vector<AudioSource*> sources;
    for (int i = 0; i < 3200; ++i) sources.push_back(&SourceOf(tone));
    // The other sources live on without playing; their number must not get in the way of the 256.
    sources.resize(256);
    for (AudioSource* source : sources) source->SetVolume(1.f / 256), source->Play();
    EXPECT_NEAR(Listen(0.05f).Peak(), 0.5, 0.0005);

    // The sum is now 8 times 0.5, four times what fits. A sine of peak 1 has a level of -3 dB.
    for (AudioSource* source : sources) source->SetVolume(8.f / 256);
    player.Frames(2);
    const Recording loud = Listen(0.1f);
    EXPECT_LT(loud.Peak(), 1);
    EXPECT_NEAR(loud.Level(), -3.1, 0.2);  // still a sine: a clipped one lies near 0
}

TEST_F(AudioSourceTest, MoreSoundsThanVoicesStaySilentAndTheVoicesComeBack) {
    AudioSource& source = SourceOf(Tone(440, 0.05));
    for (int i = 0; i < 1500; ++i) source.PlayOneShot(source.Sample());
    for (int i = 0; i < 5; ++i) source.SetVolume(0.5f + 0.1f * i);  // more orders than one frame can hand over
    EXPECT_TRUE(player.HasLogged("too many sounds"));
    // Longer than the tones of 0.05 seconds, so their voices are free again.
    player.Wait(0.1f);
    source.Play();
    // The last of the volumes, 0.9, has to be the one that counts: 0.9 times 0.5.
    EXPECT_NEAR(Listen(0.1f).Peak(), 0.45, 0.001);
}
