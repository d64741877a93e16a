/*
 * Tests the hearts that wrong answers cost and that time, coins, diamonds or a video give back.
 * Own sets the save directly, AnswerWrongly loses a heart through real play, and LoseTheLastHeart
 * joins the two to reach the open LostHeartsPopUp over a paused puzzle. From there the tests try
 * the ways out: a refill, the coin shop, waiting, or leaving for the map. Hearts grow on the map,
 * between two runs and while the pop-up is open, but not in play.
 */
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/heart_container.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/tutorials/hint_hand.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/hint_flags.h"
#include "tests/driver/screen_check.h"
#include "tests/puzzle/screen/screen_test.h"

using namespace testing;

namespace {
class HeartsTest : public PuzzleScreenTest {
protected:
    static LostHeartsPopUp& PopUp() { return *LostHeartsPopUp::Instance(); }
    static int RefillCoins() { return Tuner::Instance()->playerHeartRefillCoins; }

    // Takes away the difference, so it is meant for lowering the hearts or keeping them: from 5,
    // Own(1, 0) removes 4. The coins are emptied first and can get any amount. The timer is
    // started here because no lost level does it.
    static void Own(int hearts, int coins) {
        Save().RemovePlayerHearts(Save().PlayerHearts() - hearts);
        Save().ActivateHeartTimer();
        Save().RemovePlayerCoins(Save().PlayerCoins());
        Save().AddPlayerCoins(coins);
    }

    // Another block takes the place of the first one.
    void AnswerWrongly() {
        pupil.PlaceAnswer();
        SnapController& slot = *Pupil::Puzzle().SongSnapControllers().at(0);
        std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
        // The block that already sits in the slot is left out, or the right answer could be put in
        // again. At least one other loose block must remain, as at(0) throws on an empty list.
        std::erase_if(blocks, [&](NoteObject* block) { return block->Get<Grabbable>()->snappedTo == &slot.Owner(); });
        pupil.PutInto(*blocks.at(0), slot);
        pupil.SendBird();
    }

    // It has so many coins more than a refill costs.
    void LoseTheLastHeart(int coinsToSpare) {
        player.GoToHub();
        Own(1, RefillCoins() + coinsToSpare);
        pupil.LiftBeginnersLimits();
        pupil.StartPuzzle(ELevelType::Stairs);
        AnswerWrongly();
        // The pop-up may open only when the effect of the breaking heart is over, which the next
        // check confirms.
        ASSERT_TRUE(player.WaitUntil([] { return PopUp().IsOpen(); }));
        EXPECT_FALSE(HeartContainer::Instance()->IsHeartLostEffect());
        EXPECT_EQ(HeartContainer::Instance()->CurrentHearts(), 0);
        player.Wait(0.6f);
    }
};
}  // namespace

TEST_F(HeartsTest, AMistakeBreaksAHeartWhichGrowsBackOnlyOutsideTheLevel) {
    pupil.LiftBeginnersLimits();
    pupil.StartPuzzle(ELevelType::Stairs);
    AnswerWrongly();
    ASSERT_TRUE(player.WaitUntil([] { return HeartContainer::Instance()->IsHeartLostEffect(); }));
    PictureStrip(player, "heart_lost").Film(6, 0.16f);
    pupil.WaitUntilReady();
    EXPECT_TRUE(player.Find("Hearts/Row/4/Heart").IsActive());
    EXPECT_FALSE(player.Find("Hearts/Row/5/Heart").IsActive());

    Tap("Pause Button");
    // Half an hour inside the level must count for nothing: the map then shows 4 hearts and a
    // countdown that has only just begun.
    player.StayAway(TimeSpan::FromMinutes(30));
    player.Tap("Map Button");
    player.WaitForScreen();
    EXPECT_EQ(TextOf("Heart Counter/Value"), "4");
    // A few seconds may pass on the way to the map, so anything from 09:50 to 10:00 will do.
    EXPECT_THAT(TextOf("Heart Counter/Countdown/Time"), AnyOf("10:00", StartsWith("09:5")));
    player.StayAway(TimeSpan::FromMinutes(10));
    player.Frames();
    EXPECT_EQ(TextOf("Heart Counter/Value"), "5");
    EXPECT_FALSE(player.Find("Heart Counter/Countdown").IsActive());
}

TEST_F(HeartsTest, TheTimeBetweenTwoRunsCounts) {
    player.GoToHub();
    Own(0, 0);
    player.Quit();
    // A heart takes 10 minutes, so 35 minutes give 3, and the 5 left over don't make a fourth.
    player.StayAway(TimeSpan::FromMinutes(35));
    player.RestartGame();
    EXPECT_EQ(TextOf("Heart Counter/Value"), "3");
}

TEST_F(HeartsTest, ARefillIsPaidOnceAndThePuzzleGoesOn) {
    LoseTheLastHeart(400);
    EXPECT_TRUE(Time::IsPaused());
    // The pixel is looked up before the first tap, so that the second one hits the same place even
    // if the offer is already closing. The 400 coins left over prove that just one refill was
    // paid.
    const Vector2 offer = player.PixelOf("Coin Offer");
    EffectWatch watch;
    // Looks at every frame, since a short effect could be over before the wait ends. The hook
    // refers to the local watch and is taken off again before the puzzle is solved.
    pupil.afterFrame = [&] { watch.Look(); };
    player.TapAt(offer), player.TapAt(offer);
    pupil.Wait(1);
    pupil.afterFrame = {};
    EXPECT_THAT(watch.Seen(), Contains("Star Burst"));
    EXPECT_THAT(watch.Heard(), Contains("sounds/soundPurchase"));
    EXPECT_EQ(Save().PlayerCoins(), 400);
    EXPECT_EQ(HeartContainer::Instance()->CurrentHearts(), 5);
    EXPECT_TRUE(player.CanTouch("Pause Button"));
    pupil.SolvePuzzle();
}

TEST_F(HeartsTest, AHandShowsTheRefillOnceToWhoeverCanPay) {
    // One coin short, so the hand must stay away although hints are due.
    LoseTheLastHeart(-1);
    const auto isHandShown = [&] { return player.Find("Offer Hint").Get<HintHand>()->IsShown(); };
    SetHintsDue(true);
    player.Wait(7);
    EXPECT_FALSE(isHandShown());
    PopUp().ForceClose();
    // Both rounds have the same hearts and coins; isDue is only what is expected. The hand comes
    // in the first round and, having been shown, not in the second.
    for (const bool isDue : {true, false}) {
        Own(0, RefillCoins());
        PopUp().ShowPopUp();
        player.Wait(7);
        EXPECT_EQ(isHandShown(), isDue) << "also on a paused game";
        if (isDue) player.Picture("lost_hearts_hint");
        Tap("Coin Offer");
        player.Wait(1);
    }
}

TEST_F(HeartsTest, WhileItIsOpenTheLevelsClockAndTheExtremeShuffleRest) {
    player.GoToHub();
    Own(1, 700);
    LevelChoice extreme = pupil.FindPuzzle(ELevelType::Melody);
    extreme.mode = ESongMode::Extreme;
    pupil.StartLevel(extreme);
    AnswerWrongly();
    ASSERT_TRUE(player.WaitUntil([] { return PopUp().IsOpen(); }));
    const auto levelTime = [] { return PuzzleLevelTimerManager::Instance()->GetLevelTime(); };
    const auto shuffle = [] { return PuzzleNoteShuffleManager::Instance()->State(); };
    // Taken while the pop-up is open. 15 seconds later both must be unchanged, and after the
    // refill both must move on.
    const auto timeBefore = levelTime();
    const auto stateBefore = shuffle();
    player.Wait(15);
    EXPECT_EQ(levelTime(), timeBefore);
    EXPECT_EQ(shuffle(), stateBefore);
    EXPECT_FALSE(IsWorldListening());

    Tap("Coin Offer");
    pupil.Await("the shuffle", [&] { return shuffle() == PuzzleNoteShuffleManager::EState::SpinAround; });
    EXPECT_GT(levelTime(), timeBefore);
}

TEST_F(HeartsTest, WhoWaitsForAHeartInALevelGetsOneAndPlaysOn) {
    LoseTheLastHeart(-1);
    // One minute more than a heart needs. With the pop-up open it does grow, which closes the
    // pop-up and resumes the puzzle.
    player.StayAway(TimeSpan::FromMinutes(11));
    player.Wait(1);
    EXPECT_EQ(Save().PlayerHearts(), 1);
    EXPECT_FALSE(PopUp().IsShowing() || Time::IsPaused());
    pupil.WaitUntilReady();

    player.StayAway(TimeSpan::FromMinutes(30));
    player.Wait(1);
    EXPECT_EQ(Save().PlayerHearts(), 1) << "in play they don't grow";
}

TEST_F(HeartsTest, OnAMapItIsOpenOnlyUntilAHeartHasGrown) {
    player.GoTo(ESceneType::MapUniversal);
    Own(0, 0);
    PopUp().ShowPopUp();
    player.Wait(1);
    ASSERT_TRUE(PopUp().IsOpen());
    // The same wait as in a level, but here the player stays on the map once the pop-up has gone.
    player.StayAway(TimeSpan::FromMinutes(11));
    player.Wait(1);
    EXPECT_EQ(Save().PlayerHearts(), 1);
    EXPECT_FALSE(PopUp().IsShowing());
    EXPECT_TRUE(SceneLauncher::IsMap() && player.CanTouch("Home Button"));
}

TEST_F(HeartsTest, DiamondsPayForARefillToo) {
    LoseTheLastHeart(-1);
    const int price = Tuner::Instance()->playerHeartRefillDiamonds;
    Save().AddPlayerDiamonds(price);
    const int diamonds = Save().PlayerDiamonds();
    // Calls the pop-up's handler directly, without a tap on the screen.
    PopUp().OnBuyWithDiamonds();
    EXPECT_EQ(Save().PlayerDiamonds(), diamonds - price);
    EXPECT_TRUE(Save().IsFullHearts());
}

TEST_F(HeartsTest, WithoutTheCoinsTheWayLeadsThroughTheCoinShopAndBackIntoThePuzzle) {
    LoseTheLastHeart(-1);
    Save().AddPlayerDiamonds(2);
    Tap("Coin Offer");
    // The first visit only shows that a single coin is missing; closing that window leads back to
    // the offer, and the loop below then goes on to the shop.
    EXPECT_EQ(PopUp().MissingCurrencyValue(), 1);
    Tap("Missing Currency Canvas/Pop-up/Window/Close Button");
    player.Wait(0.6f);
    for (const char* button :
         {"Coin Offer", "Coin Shop Button", "Coin Card_0", "Purchase Coins Canvas/Pop-up/Window/Buy Button"}) {
        Tap(button);
        player.Wait(0.4f);
    }
    ASSERT_TRUE(player.WaitUntil([] { return PopUp().IsOpen(); }, 8));
    player.Wait(0.6f);
    Tap("Coin Offer");
    // The card brings 100 coins: the price less 1, plus 100, less the price again, leaves 99.
    EXPECT_EQ(Save().PlayerCoins(), 99);
    EXPECT_TRUE(Save().IsFullHearts() && GUIController::Instance()->IsEnabledInputController());
}

TEST_F(HeartsTest, WithoutARefillTheWayLeadsToTheMap) {
    LoseTheLastHeart(-1);
    Tap("Lost Hearts Canvas/Pop-up/Window/Close Button");
    player.WaitForScreen();
    EXPECT_TRUE(SceneLauncher::IsMap());
    EXPECT_EQ(Save().PlayerCoins(), RefillCoins() - 1);
}

TEST_F(HeartsTest, OnAMapARefillStartsTheLevelThatWasTapped) {
    player.GoTo(ESceneType::MapUniversal);
    Game().currentSongPackID = 2;
    Own(0, 600);
    PopUp().ShowPopUp();
    player.Wait(0.6f);
    Tap("Coin Offer");
    // No level has been chosen yet, so the refill fills the hearts and leaves the player on the
    // map.
    EXPECT_TRUE(Save().IsFullHearts() && player.CanTouch("Home Button"));

    Own(0, 0);
    // From now on the pop-up knows which level was tapped. The video gives a single heart, not a
    // full row, and that is enough to start level 2.
    PopUp().SetSelectedLevel(Object::Create("Level"), 2);
    PopUp().ShowPopUp();
    player.Wait(0.6f);
    ASSERT_TRUE(player.WaitUntil([] { return ServerManager::Instance()->IsOnlineConnection(); }));
    PopUp().OnWatchVideo();
    ASSERT_TRUE(player.WaitUntil([] { return SceneLauncher::IsPuzzle(); }));
    EXPECT_EQ(Game().currentLevelNumber, 2);
    EXPECT_EQ(Save().PlayerHearts(), 1);
}

TEST_F(HeartsTest, HoldingThemFillsThemOnlyForDevelopers) {
    player.GoToHub();
    Tuner& tuner = *Tuner::Instance();
    tuner.enableCheatHeartHoldRefill = true, tuner.heartHoldCheatTime = 1;
    // Holding takes 1 second to work. 1.1 seconds do nothing without cheats, 0.9 are too short
    // with them, and only 1.1 with cheats fill the hearts from 2 to 5.
    for (const auto [isCheating, seconds, hearts] : {std::tuple{false, 1.1f, 2}, {true, 0.9f, 2}, {true, 1.1f, 5}}) {
        Own(2, 0);
        tuner.enableCheats = isCheating;
        HoldButton("Heart Counter", seconds);
        EXPECT_EQ(Save().PlayerHearts(), hearts) << seconds;
    }
}

TEST_F(HeartsTest, ThePopUpIsSoundOnEveryScreen) {
    for (const auto& [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        // Stopping the engine makes the map and its pop-up start anew at each size, instead of
        // being resized while open.
        player.StopEngine();
        player.GoTo(ESceneType::MapUniversal);
        Own(0, 300);
        PopUp().ShowPopUp();
        player.Wait(0.6f);
        ExpectSoundScreen(player, "lost_hearts");
    }
}
