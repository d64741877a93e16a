/*
 * Opens the cards of the map and the puzzle and checks their words, buttons, sounds and effects on
 * a running game. A test first puts its facts into the shared game state and the save, then opens
 * a card through its singleton, lets time pass, and reads the card's objects or taps them. That
 * state outlives a card, so the order of steps within a test matters, and several loops build on
 * what the previous round left. The fixture starts each test on the map with pack 2, level 3
 * chosen, which later checks count on.
 */
#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/level_complete_player_exp_bar.h"
#include "game/puzzle/cards/exit_level_pop_up.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/cards/level_complete_pop_up.h"
#include "game/puzzle/cards/level_confirmation_pop_up.h"
#include "game/puzzle/cards/level_time_box.h"
#include "game/puzzle/cards/map_song_complete_pop_up.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/puzzle/cards/star_row.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/pupil.h"
#include "tests/driver/screen_check.h"
#include "tests/ui/pop_up_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// Edits the list's entry through the reference it gets back. Tests find the song again by the id
// "mine" and expect its name "Rain" on the card.
void AddOwnSong() {
    UserSongData& song = UserSongManager::Instance()->AddMySongToList("Rain", {});
    song.uniqueId = "mine", song.userName = "";
}

// Begins on the map of song pack 2, and opens the cards as a map does.
class LevelCardsTest : public PopUpTest {
protected:
    // Works on the fixture's own player, so steps taken through either one act on the same game.
    Pupil pupil{player};

    void SetUp() override { GoToMap(); }
    // Also called after a restart, which is why it is apart from SetUp. Level 3 chosen here is the
    // one the results name in "Level 3" and the one Replay starts again.
    void GoToMap() {
        player.GoTo(ESceneType::MapUniversal);
        Game().currentWorldType = EWorldType::Natural;
        Game().mapSongDifficulty = SongDataManager::Instance()->GetSongPackDifficulty(2);
        Game().SetCurrentLevelParameters(2, 3);
    }
    static LevelCompleteCompactPopUp& Results() { return *LevelCompleteCompactPopUp::Instance(); }
    // A pack id of -1 marks a run outside the song packs. It stays set for the rest of the test,
    // until GoToMap or another step chooses a pack.
    static void BePractising() { Game().currentSongPackID = -1; }

    // Buys the pack under the difficulty and mode held in the game state at this moment, so a test
    // that wants another difficulty has to set it before calling. Levels count from 1, hence the
    // inclusive upper bound.
    static void FinishSongWithTwoStars() {
        Save().PurchaseSongPack(2, Game().mapSongDifficulty, Game().mapSongMode);
        for (int level = 1; level <= SongDataManager::Instance()->GetSongPackLevelCount(2); ++level)
            Save().SaveLevelStars(level, 2);
    }
    // Does what the end of a level does before its card opens. Experience goes in first, and a
    // level gained that way is paid at once, so the card finds the new level when it opens. The
    // coins are only handed over for display: nothing here adds them to the player's purse.
    static void ShowResults(int stars, int coins, int exp) {
        LevelCompletePlayerExpBar& bar = *LevelCompletePlayerExpBar::Instance();
        Game().levelCompleteRewardCoins = coins;
        if (bar.IncreasePlayerExp(exp)) bar.SaveLevelUpRewards();
        Results().ShowPopUp(stars);
    }
    // Looks below the given card's own window, because several cards have buttons of the same
    // name, such as "Onward Button".
    void TapOn(const Component& card, std::string_view path) { Tap(Join(card.Owner().Path(), "/Window/", path)); }
    // Reads the window's direct children in their order, so a test checks the order of the rows as
    // well as their presence.
    static std::vector<std::string> RowsShown() {
        std::vector<std::string> rows;
        for (const Object* row : PuzzleSongInfoPopUp::Instance()->Owner().Child("Window")->Children()) {
            // A "Value" child is what tells a row from the window's other parts, such as its
            // buttons.
            if (row->IsActive() && row->Child("Value")) rows.emplace_back(row->Name());
        }
        return rows;
    }
};
}  // namespace

TEST_F(LevelCardsTest, TheConfirmationShowsWhatIsSavedAndStartsTheLevel) {
    LevelConfirmationPopUp& card = *LevelConfirmationPopUp::Instance();
    // Without this setting a test of the times would depend on what the tuning happens to hold.
    TunerPuzzles::Instance()->isShowMapLevelCompletionTime = true;
    // Times are saved in seconds and shown to the hundredth: 3599.5 is 59 minutes, 59 seconds and
    // 50 hundredths. The hours appear from 3600 on, so the two values lie on either side of that
    // limit.
    const std::tuple<int, int, float, const char*> saved[] = {
        {1, 3, 3600, "Best Time    01:00:00:00"}, {2, 2, 3599.5f, "Best Time    59:59:50"}, {3, 0, 0, ""}};
    for (const auto& [level, stars, time, line] : saved) {
        Save().SaveLevelStars(level, stars);
        Save().SaveLevelTime(level, time);
        card.ShowPopUp(level);
        // A second request while the card is already opening must change nothing: the ribbon below
        // still has to name the first level, not 9.
        card.ShowPopUp(9);
        Settle();
        EXPECT_EQ(card.textRibbon->GetText(), Join("Level ", level));
        EXPECT_EQ(card.stars->Shown(), stars);
        // The text is read only while the time line is active, as a hidden one may still hold the
        // time of an earlier level.
        EXPECT_EQ(card.contentTimeAttack->Owner().IsActive() ? card.contentTimeAttack->textSingleLine->GetText() : "", line);
        TapOn(card, "Close Button");
        EXPECT_TRUE(IsWorldListening());
    }
    // Switches to the layout with a field for each unit. Level 2 still has its 3599.5 seconds, so
    // the last field reads "50" and the hours are hidden.
    card.contentTimeAttack->enableSingleLine = false;
    card.ShowPopUp(2);
    Settle();
    EXPECT_EQ(card.contentTimeAttack->textMilliseconds->GetText(), "50");
    EXPECT_FALSE(card.contentTimeAttack->parentHours->IsActive());
    ExpectSoundAtEveryShape(player, "card_confirmation_timed");
    Tap("Start Level Button");
    // The map must stop listening as soon as the level is chosen, before the new screen has come,
    // or another tap could reach it.
    EXPECT_FALSE(IsWorldListening());
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Puzzle);
    EXPECT_EQ(Game().currentLevelNumber, 2);
    EXPECT_EQ(Save().GetLatestPlayedLevel(), 2);
    pupil.WaitUntilReady();
    EXPECT_TRUE(player.CanTouch("Pause Button"));
}

TEST_F(LevelCardsTest, TheSongInfoShowsTheRowsThatApply) {
    PuzzleSongInfoPopUp& card = *PuzzleSongInfoPopUp::Instance();
    // Refreshing alone decides which rows are active, so this test never needs to open the card.
    card.RefreshContentOnSceneLoad();
    EXPECT_THAT(RowsShown(), ElementsAre("Difficulty", "ScaleKey", "Tempo"));
    EXPECT_EQ(card.textCommonTempo->GetText(), Join(SongDataManager::Instance()->GetSongPackTempo(2)));

    BePractising();
    // The rows depend on the kind of practice. The order of the runs matters too: Interval comes
    // last, and the composer line checked after the loop still shows it.
    const std::pair<ELevelType, std::vector<std::string>> runs[] = {
        {ELevelType::RiverMelody, {"Difficulty", "TimeSignature"}},
        {ELevelType::Stairs, {"Difficulty", "ScaleKey", "ScaleElements"}},
        {ELevelType::Interval, {"Difficulty", "ScaleKey", "IntervalProgression", "IntervalDegree"}}};
    for (const auto& [kind, rows] : runs) {
        PracticeModeManager::Instance()->OnGameType(kind);
        card.RefreshContentOnSceneLoad();
        EXPECT_EQ(RowsShown(), rows);
    }
    EXPECT_EQ(card.textComposer->GetText(), "Interval");

    AddOwnSong();
    Game().mapSongDifficulty = ESongDifficulty::Hard;  // of the pack that was open before
    // An id that matches no song falls back to the name "Practice", while "mine" finds the song
    // added above. It has to come last, since the checks after the loop are about that song.
    for (const auto& [id, name] : {std::pair("gone", "Practice"), {"mine", "Rain"}}) {
        Game().currentMySondID = id;
        card.RefreshContentOnSceneLoad();
        EXPECT_EQ(card.textSongName->GetText(), name);
    }
    EXPECT_FALSE(card.textComposer->Owner().IsActive());
    // The Hard set above belongs to the pack and must not show through on the player's own song.
    EXPECT_EQ(card.textCommonDifficulty->GetText(), "Easy");
}

TEST_F(LevelCardsTest, StayingBringsTheMenuBackAndLeavingCostsOneHeart) {
    pupil.StartPuzzle(ELevelType::RiverBasic);
    TunerPuzzles::Instance()->isLoseHeartsExitSongPuzzle = true;
    // Leaves exactly one heart whatever the save began with: of 5, for instance, 4 are removed.
    // Leaving then has to bring the count to 0, which also calls up the lost hearts card.
    Save().RemovePlayerHearts(Save().PlayerHearts() - 1);
    Tap("Pause Button");
    Tap("Song Button");
    EXPECT_THAT(RowsShown(), ElementsAre("Difficulty", "TimeSignature", "Tempo"));
    // A tap outside closes the song card and uncovers the pause menu, whose Map Button is needed
    // next.
    TapBeside();
    Settle();
    Tap("Map Button");
    TapBeside();
    Settle();
    // Staying must return to the menu with the world still held, and the heart must not have been
    // taken when the exit card opened.
    EXPECT_TRUE(PuzzlePauseMenuController::Instance()->IsOpen() && !IsWorldListening());
    EXPECT_EQ(Save().PlayerHearts(), 1);

    Tap("Map Button");
    // Leaving is asked for twice before any waiting, and must still end in one ordinary return to
    // the map.
    player.Tap("Leave Button"), player.Tap("Leave Button");
    player.Wait(1);
    EXPECT_TRUE(IsMapScene(player.WaitForScreen()));
    EXPECT_EQ(Save().PlayerHearts(), 0);
    EXPECT_TRUE(LostHeartsPopUp::Instance()->IsOpen());
}

TEST_F(LevelCardsTest, TheResultsCountUpBeforeTheButtonsAnswerAndATapHurriesThem) {
    ShowResults(2, 50, 30);
    // Waits for the count to start, so that the next check catches a number between "+0" and
    // "+50".
    ASSERT_TRUE(player.WaitUntil([&] { return TextOf("Coins Won/Value") != "+0"; }));
    EXPECT_NE(TextOf("Coins Won/Value"), "+50");
    EXPECT_FALSE(player.CanTouch("Level Complete Canvas/Pop-up/Window/Buttons/Onward Button"));
    // The button does not answer yet, so the tap goes to its place on the screen instead. It must
    // finish both counts at once without pressing the button, which is why the card is expected to
    // be open still.
    player.TapAt(player.PixelOf("Level Complete Canvas/Pop-up/Window/Buttons/Onward Button"));
    EXPECT_EQ(TextOf("Coins Won/Value") + TextOf("Experience Won/Value"), "+50+30");
    EXPECT_TRUE(Results().IsOpen() && !Results().parentLevelUpReward->IsActive());
    player.Wait(1);
    EXPECT_EQ(Results().stars->Shown(), 2);
    TapOn(Results(), "Buttons/Onward Button");
    EXPECT_FALSE(Results().IsShowing() || Results().IsRetryAction());

    // Taken after the first results, so the difference covers the second ones alone. The 100 coins
    // found later are the level-up reward, and the 50 shown on the card are not among them.
    const int coins = Save().PlayerCoins();
    // With the 30 from before, the player now has gained 130 experience, enough for level 2 and
    // for the reward panel that stayed hidden the first time.
    ShowResults(3, 50, 100);
    PictureStrip(player, "card_results_strip").Film(9, 0.2f);
    EXPECT_TRUE(Results().parentLevelUpReward->IsActive());
    EXPECT_EQ(TextOf("Own Level/Value"), "2");
    EXPECT_EQ(Save().PlayerCoins(), coins + 100) << "only the level-up is paid here";
    TapOn(Results(), "Buttons/Replay Button");
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Puzzle);
    EXPECT_EQ(Game().currentLevelNumber, 3);
}

TEST_F(LevelCardsTest, TheResultsSparkleAndSound) {
    EffectWatch watch;
    // Effects and sounds can be gone again within moments, so they are collected after each frame.
    // The hook must be in place before the card opens, and the wait goes through the pupil, who
    // calls it.
    pupil.afterFrame = [&] { watch.Look(); };
    ShowResults(3, 50, 100);
    pupil.Wait(2);
    EXPECT_THAT(watch.Seen(), testing::IsSupersetOf({"Scraps", "Star Burst", "Coin Fountain", "Diamond Fountain"}));
    EXPECT_THAT(watch.Heard(),
                testing::IsSupersetOf({"sounds/soundLevelCompletePopUp", "sounds/soundRewardGold", "sounds/soundPlayerLevelUp"}));
}

TEST_F(LevelCardsTest, EachKindOfPlayHasItsButtonsAndWords) {
    AddOwnSong();
    struct Case {
        std::function<void()> play;
        int stars;
        bool hasRetry, hasComposer;
        const char *title, *feedback, *coins;
    };
    // Each play changes only part of the state and the rest carries over, so the order counts. The
    // own song, for example, is played with the way back to student practice still set and must
    // win over it. The last case clears both before it turns on the daily challenge.
    const Case cases[] = {
        {[] { Game().currentSongPackID = 1; }, 3, false, false, "Tutorial Complete", "", "+50"},
        {BePractising, 2, true, true, "Practice Run", "Try again?", "+50"},
        {[] { PracticeModeManager::Instance()->CreateTracksData(); }, 3, true, true, "Practice Run", "You made\nprogress!",
         "+50"},
        {[] { Game().wayBack = {.to = EWayBack::StudentPractice}; }, 1, false, false, "Practice Run", "", "+50"},
        {[] { Game().currentMySondID = "mine"; }, 1, true, false, "Level 3", "", "+17"},
        {[] { Game().currentMySondID = "", Game().wayBack = {}, DailyChallengeManager::Instance()->isDailyChallenge = true; }, 1,
         false, false, "Practice Run", "Today's challenge is done!", "+50"}};
    for (const Case& c : cases) {
        c.play();
        // No experience is given, so no level-up gets in the way of the words and buttons.
        ShowResults(c.stars, 50, 0);
        player.Wait(1.5f);
        EXPECT_EQ(Results().parentButtonRetry->IsActive(), c.hasRetry) << c.title;
        EXPECT_EQ(Results().parentButtonSequencer->IsActive(), c.hasComposer) << c.title;
        EXPECT_EQ(Results().textBanner->GetText(), c.title);
        EXPECT_EQ(Results().textFeedbackMessage->GetText(), c.feedback);
        EXPECT_EQ(TextOf("Coins Won/Value"), c.coins);
        // Replay is tapped in the two practice runs that have the composer button. The own song
        // has a retry as well but leaves by Onward, like the others.
        TapOn(Results(), c.hasComposer ? "Buttons/Replay Button" : "Buttons/Onward Button");
        EXPECT_FALSE(GUIController::Instance()->IsSwitchRequested()) << "a practice run's Retry is its runner's to answer";
    }
}

TEST_F(LevelCardsTest, ASongsBadgeFollowsItsStarsOrItsDifficulty) {
    MapSongCompletePopUp& card = *MapSongCompletePopUp::Instance();
    // Must come before the purchase, which records the pack under this difficulty.
    Game().mapSongDifficulty = ESongDifficulty::Hard;
    FinishSongWithTwoStars();
    // The same song gives both badges: its two stars make silver, its Hard difficulty gold.
    for (const auto& [isByDifficulty, frame] : {std::pair(false, "ui/badge_silver"), {true, "ui/badge_gold"}}) {
        Tuner::Instance()->enableSongBadgeDifficultyColor = isByDifficulty;
        Game().showSongCompletePopUp = true;
        card.ShowPopUp();
        // Leaving right after the card was asked for must not close it again. The card has to be
        // open after settling, with its request flag cleared so that it isn't shown a second time.
        card.OnExit();
        Settle();
        EXPECT_TRUE(card.IsOpen() && !Game().showSongCompletePopUp);
        EXPECT_TRUE(player.Find<Image>("Song Badge").GetSprite() == Asset<Sprite>::Load(frame));
        TapOn(card, "Buttons/Onward Button");
        EXPECT_FALSE(card.IsShowing());
    }
}

TEST_F(LevelCardsTest, TheFullCardTellsTimesAndMistakes) {
    // The map has no such card of its own ready, so one is made here and given two frames before
    // its singleton is used.
    Instantiate("cards/full_result");
    player.Frames(2);
    LevelCompletePopUp& card = *LevelCompletePopUp::Instance();
    // Equal times count as a good result, so the positive colour is expected. 61.5 seconds read as
    // 1 minute, 1 second and 50 hundredths.
    Game().currentLevelTime = Game().bestLevelTime = 61.5f;
    Game().levelCompleteRewardCoins = 50;
    card.ShowPopUp(2);
    player.Wait(1);
    EXPECT_THAT(card.timeCurrent->textSingleLine->GetText(), HasSubstr("01:01:50"));
    EXPECT_EQ(card.timeCurrent->textSingleLine->color, card.colorLevelTimeCurrentPositive);
    ExpectSoundAtEveryShape(player, "card_full");
    BePractising();
    for (const auto& [mistakes, words] : {std::pair(1, "1 mistake"), {2, "2 mistakes"}}) {
        // Closes the card left open by the previous round, or by the checks above in the first
        // one. The mistakes are then set before it opens again.
        TapOn(card, "Buttons/Onward Button");
        Game().currentMistakes = mistakes;
        card.ShowPopUp(2);
        Settle();
        EXPECT_EQ(card.textMistakes->GetText(), words);
    }
}

TEST_F(LevelCardsTest, AllAreSoundOnEveryShape) {
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        // The game starts anew in each shape, so the map, the purchase and the stars all have to
        // be set up again.
        player.RestartGame();
        GoToMap();
        FinishSongWithTwoStars();
        // Gives the card time to finish its opening and counting before the check, then closes it
        // by force so that it can't cover the next one.
        const auto look = [&](PopUpController& card, std::string_view name) {
            player.Wait(1.6f);
            ExpectSoundScreen(player, name);
            card.ForceClose();
        };
        LevelConfirmationPopUp::Instance()->ShowPopUp(2);
        look(*LevelConfirmationPopUp::Instance(), "card_confirmation");
        PuzzleSongInfoPopUp::Instance()->RefreshContentOnSceneLoad();
        PuzzleSongInfoPopUp::Instance()->ShowPopUp(false);
        look(*PuzzleSongInfoPopUp::Instance(), "card_song_info");
        MapSongCompletePopUp::Instance()->ShowPopUp();
        look(*MapSongCompletePopUp::Instance(), "card_song_complete");
        BePractising();
        ShowResults(2, 120, 100);
        look(Results(), "card_results");

        // The exit card opens from a puzzle's pause menu, so it comes last, after the cards that
        // are shown over the map.
        pupil.StartLevel({});
        TunerPuzzles::Instance()->isLoseHeartsExitSongPuzzle = true;
        Tap("Pause Button");
        Tap("Map Button");
        look(*ExitLevelPopUp::Instance(), "card_exit");
    }
}
