/*
 * Checks how sound files are loaded, decoded, held in memory and streamed. Damaged files are made
 * by overwriting bytes of a good FLAC or Ogg file; the fixture writes them into the content folder
 * and plays them through a source, and a recording shows what was heard. Damage that shows on
 * loading gives no sample, while damage further in gives a sample that plays as silence or, for
 * music, goes on within bounds.
 */
#include "engine/data/content.h"
#include "tests/engine/sound/sound_fixture.h"

using AudioSampleTest = SoundFixture;

TEST_F(AudioSampleTest, ADamagedFileGivesSilenceAndALogLine) {
    const std::string sound = Wave(440, 0.2, 0.5f).AsFlac();
    // Returns a copy with the bytes at that offset overwritten, so the length stays the same and
    // the good sound can be used again.
    const auto with = [&](size_t at, std::string bytes) { return std::string(sound).replace(at, bytes.size(), bytes); };
    const std::string zeros(4, 0);
    const std::string unusable[] = {"",
                                    sound.substr(0, 30),
                                    with(0, "RIFF"),
                                    with(18, zeros.substr(0, 2)),  // frames a second
                                    with(20, "\x0c"),              // 7 channels
                                    with(20, "\x01\x70"),          // 24 bits
                                    with(21, "\xff"),              // a length of weeks
                                    with(22, zeros)};              // none
    for (const std::string& bytes : unusable) {
        const size_t lines = player.LogLines().size();
        // The index of the case goes into the message, since the bytes themselves would be
        // unreadable.
        EXPECT_FALSE(AsSample(bytes)) << &bytes - unusable;
        EXPECT_EQ(player.LogLines().size(), lines + 1) << &bytes - unusable;
    }

    const std::string scratched[] = {sound.substr(0, sound.size() / 2), with(sound.size() / 2, std::string(100, 'x')),
                                     with(24, zeros.substr(0, 1)),  // shorter than what follows
                                     with(24, "\xff"),              // longer
                                     with(20, "\x02")};             // stereo
    // The headers of these pass, so a sample is found and the damage comes to light when it is
    // decoded. The whole sound is then silent, even where its first half is intact, and one line
    // is logged.
    for (const std::string& bytes : scratched) {
        const size_t lines = player.LogLines().size();
        SourceOf(AsSample(bytes)).Play();
        EXPECT_EQ(Listen(0.1f).Peak(), 0) << &bytes - scratched;
        EXPECT_EQ(player.LogLines().size(), lines + 1) << &bytes - scratched;
    }
    // An Ogg signature in front of FLAC data: a right beginning must not be enough to be found.
    player.WriteContent("no_music.ogg", "OggS" + sound);
    EXPECT_FALSE(Asset<AudioSample>::Find("no_music"));
    EXPECT_TRUE(player.HasLogged("no_music.ogg"));
}

TEST_F(AudioSampleTest, AnotherRateSoundsAtItsPitch) {
    // The samples stay as they are and just the stated rate is halved, so the tone lasts twice as
    // long and 440 Hz is heard as 220.
    SourceOf(AsSample(Wave(440, 0.2, 0.5f).AsFlac().replace(18, 2, "\x05\xdc"))).Play();  // 24,000 a second
    EXPECT_NEAR(Listen(0.3f).Hertz(), 220, 0.1);
}

TEST_F(AudioSampleTest, DataIsHeldOnlyWhileWantedOrHeard) {
    const auto tone = Tone(440, 0.5);
    EXPECT_FALSE(tone->HasData());
    tone->LoadData();
    SourceOf(tone).Play();
    // Released while it sounds: the source has to keep the data until the tone ends at 0.5
    // seconds. It is looked at after 0.55.
    tone->ReleaseData();
    EXPECT_LT(Listen(0.45f).LongestSilence(), 0.001);
    player.Wait(0.1f);
    EXPECT_FALSE(tone->HasData());
}

TEST_F(AudioSampleTest, EverySoundThatIsMadeLoads) {
    for (const auto& [folder, ending] : {std::pair("sounds", ".flac"), std::pair("music", ".ogg")}) {
        const auto files = Content::List(folder, ending);
        // Without this, an empty or misnamed folder would pass, as the loop below would have
        // nothing to check.
        EXPECT_FALSE(files.empty());
        for (const std::string& file : files) EXPECT_TRUE(Asset<AudioSample>::Find(file.substr(0, file.rfind('.')))) << file;
    }
}

TEST_F(AudioSampleTest, MusicLoopsPausesAndOutlastsAStall) {
    AudioSource& music = SourceOf(Asset<AudioSample>::Load("music/hub"));
    music.SetLooping(true);
    music.Play();
    const Recording beginning = Listen(1);
    EXPECT_NEAR(beginning.Level(), -24, 6);
    EXPECT_NE(beginning.left, beginning.right);

    music.Stop();
    // From 3.5 seconds before the end, the waits of 1 and 0.5 and the stall of 1 leave one second,
    // and the single frame after them takes another 1/60.
    music.SetPosition(music.SampleLength() - 3.5);
    music.Play();
    player.Wait(1);  // unheard, so not decoded
    SoundRecorder recorder;
    player.Wait(0.5f);
    player.Stall(1);
    player.Frames();
    EXPECT_LT(recorder.Take().LongestSilence(), 0.01);
    music.Pause();
    player.Wait(1);
    EXPECT_FALSE(music.IsPlaying());
    // The recorder was emptied just before the pause, so this second holds nothing but the short
    // way down to silence.
    EXPECT_GT(recorder.Take().LongestSilence(), 0.99);

    music.Resume();
    // The pause has used up none of the music, so the loop starts again after the 1 - 1/60 seconds
    // that were left. From there it must match the beginning sample by sample.
    const double comesRound = Audio::Time() + 1 - 1 / 60.0;
    player.Wait(2);
    const Recording again = recorder.Take().Between(comesRound, comesRound + 1);
    for (int i = 0; i < AudioRate; ++i) ASSERT_NEAR(again.left[i], beginning.left[i], 1e-3) << i;
}

TEST_F(AudioSampleTest, MusicThatIsDamagedInTheMiddleDoesNoHarm) {
    std::string bytes = Content::Read("music/splash.ogg").value();
    // The first 10,000 bytes stay, so the file still opens and the damage is met while it plays.
    bytes.replace(10'000, 200'000, 200'000, 'x');
    player.WriteContent("scratched.ogg", bytes);
    SourceOf(Asset<AudioSample>::Load("scratched")).Play();
    EXPECT_LT(Listen(2).Peak(), 1);
    EXPECT_TRUE(player.HasLogged("scratched.ogg: is damaged"));
}
