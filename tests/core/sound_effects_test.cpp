/*
 * Plays the sound effects through the sound manager and checks both what the log says was handed
 * over and how loud the recorder really heard it. A table pairs a call with the sample, volume
 * range and pitch expected of it, and the first test walks through it one sound at a time. The
 * second test follows the master level through fades and changes of scene, where a fade or a mute
 * must not outlast the screen it began on.
 */
#include "game/core/sound/sound_manager.h"
#include "tests/driver/game_test.h"
#include "tests/driver/recording.h"

using namespace testing;

namespace {
struct Effect {
    void (*play)(SoundManager&);
    std::string_view sample;  // the beginning of its name
    // With one number the volume must match exactly; with two it may fall anywhere between them,
    // as from 0.25 to 0.5 for the quiet splash.
    float lowest, highest = lowest;
    float pitch = 1;
};

#define PLAY(call) [](SoundManager& sounds) { sounds.call; }
const Effect Effects[] = {
    {PLAY(PlaySoundUnlock()), "soundUnlock", 1},
    {PLAY(PlaySoundUnlock(0.3f)), "soundUnlock", 0.3f},
    {PLAY(PlaySoundPurchase()), "soundPurchase", 1},
    {PLAY(PlaySoundRewardGold()), "soundRewardGold", 1},
    {PLAY(PlaySoundRewardItem()), "soundLevelCompletePopUp_3", 1},
    {PLAY(PlayHubSpinWheelSoloTweet()), "soundBirdieShortTweets", 0.1f},
    {PLAY(PlaySoundMapLevelUnlock()), "soundMapLevelUnlock", 1},
    {PLAY(PlaySoundLevelCompletePopUp(1)), "soundLevelCompletePopUp_1", 1},
    {PLAY(PlaySoundLevelCompletePopUp(2)), "soundLevelCompletePopUp_2", 1},
    {PLAY(PlaySoundPuzzlePerfect()), "soundPuzzlePerfect", 1.4f},
    {PLAY(PlaySoundConfettiPop()), "soundConfettiPop", 1.5f},
    {PLAY(PlaySoundWaterSplashQuiet()), "soundWaterSplash", 0.25f, 0.5f},
    {PLAY(PlaySoundWaterSplash(0.8f)), "soundWaterSplash", 0.8f},
    {PLAY(PlaySoundHeartLost()), "soundHeartLost", 1},
    {PLAY(PlaySoundGetPuzzlePiece()), "soundGetPuzzlePiece", 1},
    {PLAY(PlaySoundPlayerLevelUp()), "soundPlayerLevelUp", 1},
    {PLAY(PlaySoundBirdieTweet()), "soundBirdieTweet", 0.2f},
    {PLAY(PlaySoundBirdieFrustrated()), "soundBirdieFrustrated", 0.2f},
    {PLAY(PlaySoundBirdieShortTweets()), "soundBirdieShortTweets", 0.2f},
    {PLAY(PlaySoundBirdieLanding(sounds.GetRandomLandingVolume())), "soundBirdieLanding", 0.2f, 0.45f},
    {PLAY(PlaySoundNpcTweet()), "soundBirdieShortTweets", 0.2f, 0.2f, 0.65f},
    {PLAY(PlaySoundNpcLanding(0.6f)), "soundBirdieLanding", 0.6f, 0.6f, 0.65f},
    {PLAY(PlaySoundTutorialTapDown()), "soundTutorialTapDown", 0.45f},
    {PLAY(PlaySoundTutorialTapDrag()), "soundTutorialTapDrag", 0.45f},
    {PLAY(PlaySoundTutorialTapRelease()), "soundTutorialTapRelease", 0.45f},
};
#undef PLAY

// In decibels, before an effect's own volume counts: at volume 1 a sound should be heard at -16 -
// 4 = -20, at 0.5 about 6 lower.
constexpr double MadeLoudness = -16, GroupDecibels = -4;

float Master() { return *AudioMixer::Volume("masterVolume"); }
}  // namespace

TEST_F(CoreTest, EveryEffectIsHeardAtItsLevel) {
    SoundManager& sounds = *SoundManager::Instance();
    SoundRecorder recorder;
    for (const Effect& effect : Effects) {
        SCOPED_TRACE(effect.sample);
        const size_t before = SoundLog::All().size();
        effect.play(sounds);
        // The log keeps growing, so exactly one new entry proves that back() belongs to this call.
        ASSERT_EQ(SoundLog::All().size(), before + 1);
        const HandOver played = SoundLog::All().back();
        EXPECT_THAT(played.sample, StartsWith(Join("sounds/", effect.sample)));
        EXPECT_THAT(played.volume, AllOf(Ge(effect.lowest), Le(effect.highest)));
        EXPECT_EQ(played.pitch, effect.pitch);

        // A lower pitch stretches the sample: at 0.65 one second lasts about 1.54. The whole sound
        // has to be over before its loudness is taken.
        player.Wait(Asset<AudioSample>::Load(played.sample)->Length() / effect.pitch + 0.2);
        const Recording heard = recorder.Take();
        EXPECT_NEAR(heard.Loudness(), MadeLoudness + GroupDecibels + 20 * std::log10(played.volume), effect.pitch == 1 ? 1 : 2.5);
        EXPECT_LT(heard.Peak(), 0.8) << "where the limiter begins";
    }

    const size_t before = SoundLog::All().size();
    for (const int stars : {0, 4}) sounds.PlaySoundLevelCompletePopUp(stars);
    EXPECT_EQ(SoundLog::All().size(), before);
}

TEST_F(GameTest, TheMasterLevelFadesAndEveryScreenRestoresIt) {
    player.GoToHub();
    SoundManager& sounds = *SoundManager::Instance();
    sounds.SoundFadeOut();
    player.Wait(0.4);
    EXPECT_THAT(Master(), AllOf(Lt(-3), Gt(-60)));
    sounds.SoundFadeIn();
    player.Frames();
    // The fade-out had not yet got below -60, so a level under -70 shows that the fade-in starts
    // anew and not from where the level stood.
    EXPECT_LT(Master(), -70) << "from silence";
    player.Wait(1.5);
    EXPECT_EQ(Master(), 0);

    // Nothing calls SoundFadeIn here: the change of scene alone has to bring the level back.
    sounds.SoundFadeOut();
    player.GoTo(ESceneType::Puzzle);
    player.Wait(2);
    EXPECT_EQ(Master(), 0);
    sounds.MuteSound();
    player.GoToHub();
    EXPECT_EQ(Master(), 0);
}
