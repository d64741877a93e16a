/*
 * Plays through the game's scenes and judges its music by three things: the recorded sound, the
 * log of samples handed over, and the volume and sources of the music manager. A recorder is
 * started once the music has settled, so that what it takes covers the switches and fades under
 * test. The tests cover changes of scene, changes during a fade, pausing and making room,
 * reloading a scene, and a volume of zero.
 */
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/sound/music_manager.h"
#include "tests/driver/game_test.h"
#include "tests/driver/recording.h"

using namespace testing;
using enum ESceneType;

namespace {
class MusicTest : public GameTest {
protected:
    static MusicManager& Music() { return *MusicManager::Instance(); }

    // Lists the music tracks in the order they were handed over, without the six characters of
    // their folder: "music/hub" becomes "hub". Other sounds are left out, and a track that begins
    // twice is listed twice.
    static std::vector<std::string> Begun() {
        std::vector<std::string> tracks;
        for (const HandOver& sound : SoundLog::All()) {
            if (sound.sample.starts_with("music/")) tracks.push_back(sound.sample.substr(6));
        }
        return tracks;
    }

    // During a crossfade two sources may play at once, so a result of 1 also shows that the old
    // track was stopped.
    static int Sounding() {
        return std::ranges::count_if(Music().musicPlayModules, [](const auto& module) { return module->Source().IsPlaying(); });
    }

    // The decibels of its quietest fifth of a second.
    static double DeepestDip(const Recording& sound) {
        // Starting from 0 decibels, the result is never above 0, and a recording of 0.2 seconds or
        // less gives 0 because no window fits.
        double lowest = 0;
        const double begin = double(sound.firstFrame) / AudioRate;
        // The windows overlap by 0.15 seconds, so a short dip cannot hide by falling across the
        // border of two of them.
        for (double at = 0; at + 0.2 < sound.Seconds(); at += 0.05) {
            lowest = std::min(lowest, sound.Between(begin + at, begin + at + 0.2).Level());
        }
        return lowest;
    }
};
}  // namespace

TEST_F(MusicTest, EveryScreenHasItsMusicAndNoSwitchLeavesAGap) {
    player.StartGame();
    player.Wait(1);
    SoundRecorder recorder;
    for (const ESceneType scene : {Hub, MapUniversal, MapPop, MapClassical, MapRock, MapElectronic, Hub}) {
        SCOPED_TRACE(Enum::Name(scene));
        player.GoTo(scene);
        player.Wait(1);
        const Recording sound = recorder.Take();
        EXPECT_LT(sound.LongestSilence(), 0.02);
        // A dip can be deep without being silent, which the check for silence would let through.
        EXPECT_GT(DeepestDip(sound), -50);
        EXPECT_LT(sound.Peak(), 0.8);
        EXPECT_EQ(Sounding(), 1);
    }
    // An exact list also fails when a track begins twice or a passing one slips in between. The
    // first two come from the start of the game, the other seven from the loop.
    EXPECT_THAT(Begun(), ElementsAre("splash", "welcome", "hub", "map_universal", "map_pop", "map_classical", "map_rock",
                                     "map_electronic", "hub"));
}

TEST_F(MusicTest, ChangesInTheMiddleOfAFadeAreSmooth) {
    // Music has edges of its own that would hide a click, so here every track is one low, even tone.
    Recording tone;
    for (int frame = 0; frame < AudioRate * 10; ++frame) tone.left.push_back(0.5f * std::sin(2 * Pi * (frame % 480) / 480));
    tone.right = tone.left;
    player.WriteContent("music/tone.flac", tone.AsFlac());

    for (const bool isTone : {false, true}) {
        player.GoToHub();
        if (isTone) {
            for (MusicManager::Track& track : Music().tracks) track.clip = {Asset<AudioSample>::Load("music/tone")};
            // Moves away from the hub's real music, so that a tone is already playing when the
            // recording starts.
            Music().SetTrack(WelcomeScreen, false, true);
        }
        player.Wait(1.5);
        SoundRecorder recorder;
        // With 0 no frame runs between the three changes, so they all fall into the same one.
        for (const int frames : {0, 3, 9, 15, 24}) {  // multiples of the tone's period, or two of them might cancel out
            // Hub comes last, so one second later its volume is the one expected, whatever was cut
            // short before.
            for (const ESceneType scene : {MapPop, MapRock, Hub}) {
                Music().SetTrack(scene, true, true);
                player.Frames(frames);
            }
            player.Wait(1);
            const Recording sound = recorder.Take();
            SCOPED_TRACE(Join(frames, " frames apart", isTone ? ", tones" : ""));
            EXPECT_LT(sound.LongestSilence(), 0.02);
            EXPECT_LT(sound.Peak(), 0.8);
            // Real music has sharp edges of its own, so the limit for clicks is applied to the
            // tones only.
            EXPECT_TRUE(!isTone || sound.LargestClick() < 0.002) << sound.LargestClick();
            EXPECT_EQ(Sounding(), 1);
            EXPECT_FLOAT_EQ(Music().CurrentVolume(), Music().sceneVolumeHub);
        }
    }
}

TEST_F(MusicTest, ItMakesRoomForPreviewsAndComesBackAlsoInAPausedGame) {
    player.GoToHub();
    SaveManager::Instance()->SaveMusicVolume(0.5f);
    Music().RefreshMusicVolume();
    const float full = Music().sceneVolumeHub / 2;
    EXPECT_FLOAT_EQ(Music().CurrentVolume(), full);
    // From here on game time stands still, so the fades below must run without it.
    Time::Pause();

    Music().EnableSilentVolume(true, true);
    player.Wait(0.7);
    // The volume is still on its way after 0.7 seconds and has arrived after 1.4, so this catches
    // both a jump and a fade that is too slow.
    EXPECT_THAT(Music().CurrentVolume(), AllOf(Gt(0.1), Lt(full - 0.05)));
    player.Wait(0.7);
    EXPECT_FLOAT_EQ(Music().CurrentVolume(), 0.04f);

    Music().SetPauseAfterFadeOut(true);
    Music().MusicFadeOut();
    player.Wait(0.3);
    EXPECT_TRUE(Music().IsPaused());
    EXPECT_EQ(Sounding(), 0);

    Music().FadeInFromPause(0.15f);
    Music().EnableSilentVolume(false, true, true);
    // Lets the fade-in of 0.15 seconds pass first, so that its quiet beginning does not lower the
    // measured level.
    player.Wait(0.15);
    SoundRecorder recorder;
    player.Wait(1);
    EXPECT_FLOAT_EQ(Music().CurrentVolume(), full);
    EXPECT_GT(recorder.Take().Level(), -40);
    EXPECT_THAT(Begun(), ElementsAre("splash", "hub")) << "it went on where it was";
}

TEST_F(MusicTest, AScreenThatIsLoadedAgainKeepsItsMusicAndAPuzzleHasNone) {
    player.GoTo(MapRock);
    for (const bool isKept : {false, true}) {
        SceneFader::Instance()->isNoMusicFadeOut = isKept;
        GUIController::Instance()->MapScreen(EWorldType::Rock);
        player.Wait(3);
        EXPECT_TRUE(Music().IsMusicPlaying());
        EXPECT_FLOAT_EQ(Music().CurrentVolume(), Music().sceneVolumeMap);
    }
    // The scene was entered once and loaded again twice, yet its track may begin only once.
    EXPECT_EQ(std::ranges::count(Begun(), "map_rock"), 1);

    GameController::Instance()->SetCurrentLevelParameters(2, 1);
    GameController::Instance()->mapSongDifficulty = ESongDifficulty::Easy;
    GameController::Instance()->currentWorldType = EWorldType::Natural;
    GUIController::Instance()->Puzzle();
    player.Wait(0.5);
    // Comes while the puzzle is loading, and bringing the volume back must not bring the music
    // back with it.
    Music().EnableSilentVolume(false, true);  // as a list of songs does when it closes
    player.Wait(1.5);
    EXPECT_EQ(Sounding(), 0);
}

TEST_F(MusicTest, TheWayBackToTheLibraryLeadsIntoQuietMusic) {
    player.GoTo(Sequencer);
    GameController::Instance()->wayBack = {.to = EWayBack::SongList};
    GUIController::Instance()->Hub();
    for (int frame = 0; frame < 180; ++frame, player.Frames()) {
        // Read it as: if the hub's music is playing, it is no louder than silentVolume. The check
        // runs before each frame, so the moment right after the call to Hub is covered too.
        ASSERT_TRUE(Music().CurrentlyPlaying() != Hub || !Music().IsMusicPlaying() ||
                    Music().CurrentVolume() <= Music().silentVolume);
    }
    EXPECT_FLOAT_EQ(Music().CurrentVolume(), Music().silentVolume);
}

TEST_F(MusicTest, MusicThatWasTurnedOffStaysOffFromTheNextStartOn) {
    player.GoToHub();
    SaveManager::Instance()->SaveMusicVolume(0);
    player.RestartGame();
    // The tracks still begin, only at volume 0. This list must come first, since Each also accepts
    // an empty log.
    EXPECT_THAT(Begun(), ElementsAre("splash", "hub"));
    EXPECT_THAT(SoundLog::All(), Each(testing::Field(&HandOver::volume, 0)));
}
