/*
 * Works the practice screen from outside, with taps and slider drags on objects found by path, and
 * then checks the option rows, the save, the recorded runs or the sound. The usual path opens the
 * screen from the hub, sets options, starts a run and lets the pupil play it. The managers are
 * singletons shared with the game, so some tests write their fields directly to reach a state that
 * taps alone would not give.
 */
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_fader.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/progression/player_data_manager.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/types/instrument_type.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "tests/driver/level_exam.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"
#include "tests/practice/practice_test.h"

using testing::Contains, testing::ElementsAre, testing::StartsWith;

namespace {
class PracticeScreenTest : public PracticeTest {
protected:
    // Reads the rows in the order of their hierarchy and skips inactive ones, so the length of the
    // list depends on the theme: the scale theme shows seven values, the rhythm theme three.
    std::vector<std::string> Values() {
        std::vector<std::string> values;
        for (Object* row : player.Find("Body/Options/Rows").Children()) {
            if (row->IsActive()) values.push_back(row->DeepChild("Value")->Get<Text>()->GetText());
        }
        return values;
    }
    void Next(std::string_view option) { player.Tap(Join(option, " Option/Picker/Next")); }
    void Previous(std::string_view option) { player.Tap(Join(option, " Option/Picker/Previous")); }
    void ChooseTheme(std::string_view name) {
        if (Object& tab = player.Find(Join("Practice Page/Tabs/", name, " Tab/Loose")); tab.IsActive()) player.Tap(tab);
    }
    void Play() {
        ASSERT_TRUE(player.Tap("Practice Button"));
        WaitForPuzzles();
    }
    static int CoinsOfARun(int stars) {
        return std::lround(stars * CoinsForAStar() / Tuner::Instance()->practiceRunCoinsDivider);
    }
    static int ExpOfARun() {
        const PlayerDataManager& levels = *PlayerDataManager::Instance();
        // Depends on the difficulty chosen at the moment of the call, so call it after the options
        // are set.
        return std::lround(levels.GetExpPerLevel(Practice().CurrentDifficulty()) * levels.expMultiplierPractice);
    }
};

TEST_F(PracticeScreenTest, ItFitsEveryScreen) {
    for (const auto [width, height] : ScreenShapes) {
        player.StopEngine();
        player.SetScreen(width, height);
        OpenPractice();
        ChooseTheme("Scale");
        ExpectSoundScreen(player, "practice_scale");
        Practice().ApplyPreset({.theme = ELevelType::Melody,
                                .difficulty = ESongDifficulty::Hard,
                                .instrument = EInstrumentType::Guitar_Acoustic,
                                .scaleType = ScaleType::Minor_Pentatonic,
                                .scaleKey = Note::A1_Sharp,
                                .patternIndex = Practice().GetPatternIndex(ELevelType::Melody, "Question and Answer")});
        Practice().SaveCurrentPracticeValues();
        Screen().ShowPopUp();
        ExpectSoundScreen(player, "practice_melody");
    }
}

TEST_F(PracticeScreenTest, OptionsGoRoundKeepFittingEachOtherAndAreRemembered) {
    player.GoToHub();
    // OpenPractice would turn the first-visit hint off, so this test taps its way in by itself.
    // The hint is closed before the options are used.
    player.Tap("Practice Building");
    player.Wait(0.5f);
    ASSERT_TRUE(CommonHintBubble::Instance()->IsShowing());
    CommonHintBubble::Instance()->OnButtonExit();
    player.Wait(0.5f);
    EXPECT_THAT(Values(), ElementsAre("Easy", "Major", "C", "4/4", "3", "Single Note", "90"));
    // Stepping back goes round to the far end of the list. The note amount moves while the scale
    // is still Major, and the pentatonic chosen after it has to leave an amount that fits, here 6.
    Previous("ScaleNoteAmount"), Previous("Scale"), Next("Key");
    EXPECT_THAT(Values(), ElementsAre("Easy", "Major Pentatonic", "G", "4/4", "6", "Single Note", "90"));
    Previous("ScaleNoteType");
    EXPECT_THAT(Values(), ElementsAre("Easy", "Major", "G", "4/4", "6", "Chord Triad", "90"));

    ChooseTheme("Rhythm");
    Previous("Difficulty"), Next("TimeSignature");
    player.Drag("Practice Page/Body/Options/Rows/Tempo/Tempo Slider", 1);
    EXPECT_THAT(Values(), ElementsAre("Hard", "3/4", "185"));
    EXPECT_EQ(Practice().CurrentInstrument(), EInstrumentType::Drum_Pop);

    ChooseTheme("Interval");
    EXPECT_THAT(Values(), Contains("4/4")) << "the pattern has its own";
    // Once the pattern is back at Random its own 4/4 no longer applies, and the 3/4 chosen under
    // Rhythm shows again.
    Previous("Scale"), Previous("IntervalPattern"), Previous("IntervalDegree"), Previous("IntervalDegree");
    player.Tap("Practice Page/Body/Side/Notes/Numbers");
    const auto chosen = ElementsAre("Hard", "Minor", "G", "3/4", "Random", "Octave", "185");
    EXPECT_THAT(Values(), chosen);
    EXPECT_EQ(Save().NoteFaceType(), ENoteFaceType::NoteNumber);
    player.Tap("Practice Page/Back Button");
    player.Wait(0.3f);
    EXPECT_FALSE(Screen().IsOpen() || CanvasHubManager::IsGameUiActive());

    player.RestartGame();
    player.GoToHub();
    player.Tap("Practice Building");
    EXPECT_THAT(Values(), chosen);
    EXPECT_FALSE(CommonHintBubble::Instance()->IsShowing());
}

TEST_F(PracticeScreenTest, NonsenseInTheSaveGivesWayToWhatCanBePlayed) {
    player.GoToHub();
    for (const char* key : {"Theme", "Difficulty", "ScaleType", "ScaleKey", "TimeSignature", "Instrument", "Tempo",
                            "Scale_NoteAmount", "Scale_NoteType", "Melody_PatternIndex", "Easy_IntervalDegree_Index"}) {
        // The same number goes into choices and amounts alike. Choices outside their list fall
        // back to Easy, Major, C and 4/4, while the note amount and the tempo end at 8 and 185.
        Save().SaveData(Join("Practice_", key), "9999");
    }
    player.RestartGame();
    OpenPractice();
    EXPECT_THAT(Values(), ElementsAre("Easy", "Major", "C", "4/4", "8", "Single Note", "185"));
    EXPECT_EQ(Practice().GetMelodyPresetDescription() + Practice().GetIntervalDegreeDescription(), "RandomRandom");
}

struct Sample {
    const char* theme;
    // How often Difficulty is stepped on from Easy: 1 gives Medium, 2 gives Hard.
    int harder;
};
class PracticeThemeTest : public PracticeScreenTest, public testing::WithParamInterface<Sample> {};

TEST_P(PracticeThemeTest, IsSolvedByEarPaidAndRecorded) {
    OpenPractice();
    ChooseTheme(GetParam().theme);
    for (int step = 0; step < GetParam().harder; ++step) Next("Difficulty");
    player.Drag("Practice Page/Body/Options/Rows/Tempo/Tempo Slider", 0.6f);
    const ELevelType theme = Practice().CurrentGameType();
    const int coins = Save().PlayerCoins(), exp = Save().PlayerExp();
    Play();
    pupil.PlayUntilResult();
    ASSERT_TRUE(LevelCompleteCompactPopUp::Instance()->IsOpen());
    EXPECT_EQ(Save().PlayerCoins() - coins, CoinsOfARun(3));
    EXPECT_EQ(Save().PlayerExp() - exp, ExpOfARun());
    ASSERT_EQ(Runs().size(), 1) << "before the card is closed";
    EXPECT_TRUE(Runs()[0].IsCompleted() && Runs()[0].Theme() == theme && Runs()[0].Playtime() > 1);

    pupil.LeaveResult("Onward Button");
    EXPECT_TRUE(SceneLauncher::IsHub() && Screen().IsOpen());
    EXPECT_THAT(analytics.events, Contains(StartsWith("PracticeCompleted")).Times(1));
}
INSTANTIATE_TEST_SUITE_P(Practice, PracticeThemeTest,
                         testing::Values(Sample{"Scale", 2}, Sample{"Melody", 1}, Sample{"Interval", 0}, Sample{"Chord", 0},
                                         Sample{"Rhythm", 2}),
                         [](const auto& info) { return info.param.theme; });

TEST_F(PracticeScreenTest, TheResultLeadsToAFreshRunOrIntoTheComposer) {
    OpenPractice();
    const int coins = Save().PlayerCoins();
    Play();
    pupil.WaitUntilReady();
    // Planted once the puzzle is ready, in place of two wrong answers; two mistakes leave two of
    // the three stars.
    Game().currentMistakes = 2;
    pupil.PlayUntilResult();
    EXPECT_EQ(Save().PlayerCoins() - coins, CoinsOfARun(2));
    pupil.LeaveResult("Replay Button");

    WaitForPuzzles();
    pupil.PlayUntilResult();
    player.Wait(2);
    ExpectSoundAtEveryShape(player, "practice_result");
    ASSERT_EQ(Runs().size(), 2);
    // Runs are kept oldest first. The replay gets an id of its own and starts from no mistakes,
    // not from the 2 of the run before.
    EXPECT_NE(Runs()[0].practiceRunId, Runs()[1].practiceRunId);
    EXPECT_EQ(std::pair(Runs()[0].Mistakes(), Runs()[1].Mistakes()), std::pair(2, 0));
    EXPECT_EQ(Save().PlayerLevel(), 2);

    pupil.LeaveResult("Composer Button");
    EXPECT_TRUE(SceneLauncher::IsSequencer());
    EXPECT_EQ(SequencerManager::Instance()->Tracks().at(0)->Notes(), Practice().PracticeSong()->songTracksData[0].Notes());
}

TEST_F(PracticeScreenTest, ARunSoundsInItsKeyAndTempo) {
    OpenPractice();
    Practice().ApplyPreset(
        {.instrument = EInstrumentType::Misc_Marimba, .scaleKey = Note::G1, .tempo = 100, .scaleNoteAmount = 4});
    Play();
    pupil.WaitUntilReady();
    SoundRecorder recorder;
    const HeardTune tune = pupil.ListenToCreature();
    const Recording heard = recorder.Take();
    ASSERT_EQ(tune.size(), 4);
    const int rising[]{67, 69, 71, 72};  // G A B C
    // The scale may be played up or down. When it falls, beat 0 is held against rising[3], which
    // is 72, and beat 3 against 67.
    const bool isRising = tune.front().notes < tune.back().notes;
    for (size_t beat = 0; beat < tune.size(); ++beat) {
        // At tempo 100 a beat lasts 60 / 100 = 0.6 seconds. Times count from the first note heard,
        // so the third is due 1.2 seconds after it, and a delay before the tune doesn't matter.
        const double time = tune[0].time + 0.6 * static_cast<double>(beat);
        EXPECT_NEAR(tune[beat].time, time, 1e-4);
        // Listens from just after the onset to the middle of the beat, which keeps the strike
        // itself and the next note out of the measured pitch.
        const Recording note = heard.Between(time + 0.02, time + 0.3);
        EXPECT_NEAR(note.TuningAbove(rising[isRising ? beat : 3 - beat], 1), 0, 5) << beat;
        // Compared with the tenth of a second before it, so a note that merely rings on from the
        // last beat doesn't pass as a new one.
        EXPECT_GT(note.Level(), heard.Between(time - 0.1, time).Level() + 6) << beat;
    }
    EXPECT_LT(heard.Peak(), 1);
}

TEST_F(PracticeScreenTest, ARunThatIsLeftAfterItWasSolvedIsRecordedAndPaidOnce) {
    OpenPractice();
    Play();
    // The sum is fixed before the puzzle is solved; a payment on solving and another on leaving
    // would overshoot it.
    const int exp = Save().PlayerExp() + ExpOfARun();
    pupil.SolvePuzzle();
    Tap("Pause Button");
    Tap("Map Button");
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    EXPECT_EQ(Save().PlayerExp(), exp);
    ASSERT_EQ(Runs().size(), 1);
    EXPECT_TRUE(Runs()[0].IsCompleted());
}

TEST_F(PracticeScreenTest, TheInstrumentIsPickedInTheShop) {
    OpenPractice();
    ChooseTheme("Rhythm");
    player.Tap("Practice Page/Body/Side/Instrument Button");
    player.Wait(0.5f);
    EXPECT_FALSE(Screen().IsOpen());
    player.Tap("Instrument Card_Djembe");
    ASSERT_TRUE(player.WaitUntil([] { return Screen().IsOpen(); }, 2));
    EXPECT_EQ(player.Find<Text>("Practice Page/Body/Side/Instrument Button/Top/Name").GetText(), "Djembe");
    player.Wait(0.5f);
    ExpectSoundAtEveryShape(player, "practice_rhythm");
    player.Tap("Practice Page/Back Button");
    player.Wait(0.5f);
    EXPECT_FALSE(CanvasHubManager::IsGameUiActive());
}

TEST_F(PracticeScreenTest, WhereRunsCostHeartsNoneStartsWithout) {
    OpenPractice();
    TunerPuzzles::Instance()->isLoseHeartsMistakePracticeRun = true;
    Save().RemovePlayerHearts(Save().PlayerHearts());
    // Tapped directly, since Play would go on to wait for puzzles that must not come.
    player.Tap("Practice Button");
    EXPECT_TRUE(LostHeartsPopUp::Instance()->IsOpen());
    EXPECT_FALSE(Practice().IsStartingRun());
}

TEST_F(PracticeScreenTest, ARunBeginsAlsoWhenItsScreenIsClosedUnderTheCover) {
    OpenPractice();
    player.Tap("Practice Button");
    // Closed right after the tap, with no wait between, while the run is still starting. Reaching
    // the level is the whole check.
    Screen().ForceClose();
    WaitForPuzzles();
}

TEST_F(PracticeScreenTest, ARunWithoutPuzzlesLeadsBackToItsOptions) {
    OpenPractice();
    ChooseTheme("Rhythm");
    // Without tracks there is nothing to make puzzles from. The field belongs to the Easy options,
    // the difficulty this test starts on.
    Practice().easy.tracksCount = 0;
    player.Tap("Practice Button");
    ASSERT_TRUE(player.WaitUntil([] { return !Practice().IsStartingRun(); }, 5));
    player.WaitForScreen();
    EXPECT_TRUE(SceneLauncher::IsHub() && Screen().IsOpen());
    // A second start has to work, so the failed one must not leave the starting state behind.
    Practice().easy.tracksCount = 1;
    Play();
}

TEST_F(PracticeScreenTest, ARunThatOthersSetKeepsItsScaleAndLeavesTheOwnChoiceAlone) {
    player.GoToHub();
    // Repeated because the run is drawn at random, while scale, key and note type have to hold in
    // each draw.
    for (int draw = 0; draw < 20; ++draw) {
        Practice().SetRandomThemeRun(ELevelType::Stairs, ESongDifficulty::Easy, ScaleType::Minor_Pentatonic, Note::F1_Sharp);
        EXPECT_EQ(Practice().GetKeyDescription() + Practice().GetScaleDescription(), "F# / GbMinor Pentatonic");
        EXPECT_EQ(Practice().CurrentScaleNoteType(), EScaleNoteType::SingleNote);
    }
    Game().wayBack = {.to = EWayBack::StudentPractice};
    Screen().ShowPopUp(
        PracticePreset{.theme = ELevelType::Melody, .difficulty = ESongDifficulty::Hard, .scaleType = ScaleType::Chromatic});
    EXPECT_FALSE(CanvasHubManager::IsGameUiActive()) << "nothing is shown";
    Screen().OnPlay();
    WaitForPuzzles();
    EXPECT_EQ(Practice().PracticeSong()->songMainData.scaleType, ScaleType::Chromatic);
    EXPECT_EQ(Save().GetPracticeTheme(), "");
    EXPECT_FALSE(Screen().IsOpen());
    OpenPractice();
    // The preset asked for Melody; the player's own theme is still Stairs.
    EXPECT_EQ(Practice().CurrentGameType(), ELevelType::Stairs);
}
}  // namespace
